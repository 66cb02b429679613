import { isEmail } from '../accounts/index.ts'
import { html, type Reply, type Request, type Router } from '../http/index.ts'
import {
  fill,
  frameFor,
  inputField,
  isOwnForm,
  JOIN_ORGANIZATION_PATH,
  MAILBOX_PATH,
  page,
  pageReply,
} from '../sign-in-pages/index.ts'
import { ORGANIZATION_NAME, type PracticeOrganization } from './practice-organization.ts'

/** The page on which people ask for an invitation, which then lies in the mailbox. */
export const addJoiningPage = (router: Router, practice: PracticeOrganization): void => {
  const form = (request: Request, email: string, error?: string): Reply => {
    const frame = frameFor(request)
    const { title, intro, email: label, action } = frame.texts.joining
    const attributes = html`type="email" autocomplete="email" spellcheck="false" value="${email}"`
    const content = html`<p>${fill(intro, 'organization', ORGANIZATION_NAME)}</p>
      <form method="post" action="${JOIN_ORGANIZATION_PATH}" novalidate>
        ${inputField({ name: 'email', label, attributes, error, isFocused: true })}
        <button class="button">${action}</button>
      </form>`
    return pageReply(frame, page(frame, title, content), { status: error ? 400 : 200 })
  }

  router.on('GET', JOIN_ORGANIZATION_PATH, (request) => form(request, ''))
  router.on('POST', JOIN_ORGANIZATION_PATH, async (request) => {
    const email = new URLSearchParams(request.body.toString('utf8')).get('email')?.trim() ?? ''
    // A page of somebody else sent it: nothing happens before a person has seen it.
    if (!isOwnForm(request)) return form(request, email)
    const { texts } = frameFor(request)
    if (!isEmail(email)) return form(request, email, texts.error.emailInvalid)
    if (practice.isMember(email)) return form(request, email, texts.joining.member)
    await practice.invite(email)
    return { status: 303, headers: { Location: MAILBOX_PATH } }
  })
}
