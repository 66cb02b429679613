import { MAX_ORGANIZATION_NAME_LENGTH } from '#shared/cloud'
import type { Accounts } from '../accounts/index.ts'
import { html, type Reply, type Request, type Router } from '../http/index.ts'
import type { Presence } from '../presence/index.ts'
import {
  fill,
  frameFor,
  inputField,
  isOwnForm,
  NEW_ORGANIZATION_PATH,
  page,
  pageReply,
} from '../sign-in-pages/index.ts'
import type { Organizations } from './organizations.ts'

interface Entered {
  readonly name: string
  readonly owner: string
}

interface NewOrganizationParts {
  readonly accounts: Accounts
  readonly organizations: Organizations
  readonly presence: Presence
}

/** The page on which organizations are made: elsewhere Norvanta's own people do that. */
export const addNewOrganizationPage = (
  router: Router,
  { accounts, organizations, presence }: NewOrganizationParts,
): void => {
  const form = (request: Request, { name, owner }: Entered, errors: Partial<Entered> = {}): Reply => {
    const frame = frameFor(request)
    const texts = frame.texts.organization
    const content = html`<p>${texts.intro}</p>
      <form method="post" action="${NEW_ORGANIZATION_PATH}" novalidate>
        ${inputField({
          name: 'name',
          label: texts.name,
          attributes: html`autocomplete="off" maxlength="${String(MAX_ORGANIZATION_NAME_LENGTH)}" value="${name}"`,
          error: errors.name,
          isFocused: !errors.owner,
        })}
        ${inputField({
          name: 'owner',
          label: texts.owner,
          attributes: html`type="email" autocomplete="email" spellcheck="false" value="${owner}"`,
          error: errors.owner,
          isFocused: Boolean(errors.owner) && !errors.name,
        })}
        <button class="button">${texts.action}</button>
      </form>`
    const isWrong = Object.values(errors).some(Boolean)
    return pageReply(frame, page(frame, texts.title, content), { status: isWrong ? 400 : 200 })
  }

  router.on('GET', NEW_ORGANIZATION_PATH, (request) => form(request, { name: '', owner: '' }))
  router.on('POST', NEW_ORGANIZATION_PATH, async (request) => {
    const fields = new URLSearchParams(request.body.toString('utf8'))
    const entered = {
      name: fields.get('name')?.trim().slice(0, MAX_ORGANIZATION_NAME_LENGTH) ?? '',
      owner: fields.get('owner')?.trim() ?? '',
    }
    // A page of somebody else sent it: nothing happens before a person has seen it.
    if (!isOwnForm(request)) return form(request, entered)
    const frame = frameFor(request)
    const { nameMissing, ownerUnknown, done, intro } = frame.texts.organization
    const account = accounts.withEmail(entered.owner)
    if (!entered.name || !account)
      return form(request, entered, {
        name: entered.name ? undefined : nameMissing,
        owner: account ? undefined : ownerUnknown,
      })
    const membership = await organizations.create(entered.name, account)
    presence.tell({ accountId: account.id }, 'OrganizationMembershipsUpdated', [membership])
    return pageReply(frame, page(frame, fill(done, 'organization', entered.name), html`<p>${intro}</p>`))
  })
}
