import {
  type AutomationRule,
  extensionPolicies,
  extensionRights,
  type Organization,
  type OrganizationMember,
} from '#shared/cloud'
import { createUUID } from '#shared/lib'
import { html, joined, type Markup, type Request, type Router } from '../http/index.ts'
import type { Presence } from '../presence/index.ts'
import {
  fill,
  frameFor,
  inputField,
  isOwnForm,
  ORGANIZATION_RULES_PATH,
  page,
  pageReply,
  type Texts,
} from '../sign-in-pages/index.ts'
import type { Organizations } from './organizations.ts'
import { MAX_PROGRAM_NAME_LENGTH, MAX_REASON_LENGTH, rulesSchema } from './records.ts'

/** Lines for more programs than are named already. */
const FREE_LINES = 2

type RulesTexts = Texts['organizationRules']

const group = (title: string, ...parts: readonly Markup[]): Markup =>
  html`<fieldset><legend>${title}</legend>${joined(parts)}</fieldset>`

const checkbox = (name: string, label: string, isChecked: boolean): Markup =>
  html`<label class="check"><input type="checkbox" name="${name}" ${isChecked && html`checked`}>${label}</label>`

const ruleLine = (texts: RulesTexts, index: number, rule?: AutomationRule): Markup => {
  const field = (name: string, label: string, longest: number, value = '') =>
    inputField({
      name: `${name}-${index}`,
      label: fill(label, 'number', index + 1),
      attributes: html`autocomplete="off" spellcheck="false" maxlength="${String(longest)}" value="${value}"`,
      isFocused: false,
    })
  return joined([
    field('app', texts.app, MAX_PROGRAM_NAME_LENGTH, rule?.appOrDomainName ?? ''),
    field('reason', texts.reason, MAX_REASON_LENGTH, rule?.rulePrompt ?? ''),
  ])
}

const form = (
  texts: RulesTexts,
  organization: Organization,
  members: readonly OrganizationMember[],
): Markup => {
  const rules = organization.automationRules ?? []
  const lines = Array.from({ length: rules.length + FREE_LINES }, (_, index) =>
    ruleLine(texts, index, rules[index]),
  )
  return html`<form method="post" action="${ORGANIZATION_RULES_PATH}?id=${organization.id}">
    ${group(
      texts.all,
      ...extensionPolicies.map((policy) => checkbox(policy, texts[policy], organization[policy] !== false)),
    )}
    ${group(texts.blocked, html`<p class="hint">${texts.blockedHint}</p>`, ...lines)}
    ${joined(
      members
        .filter(({ isAdmin }) => !isAdmin)
        .map((member) =>
          group(
            fill(texts.member, 'email', member.user.email),
            ...extensionRights.map((right) =>
              checkbox(`${member.id} ${right}`, texts[right], member[right] === true),
            ),
          ),
        ),
    )}
    <button class="button">${texts.save}</button>
  </form>`
}

/** A line without a word is none; a reason alone forbids every program. */
const readRules = (fields: URLSearchParams): AutomationRule[] =>
  [...fields.keys()]
    .filter((name) => name.startsWith('app-'))
    .map((name) => ({
      id: createUUID(),
      ruleType: 'Block',
      appOrDomainName: fields.get(name)?.trim(),
      rulePrompt: fields.get(name.replace('app', 'reason'))?.trim(),
    }))
    .filter(({ appOrDomainName, rulePrompt }) => appOrDomainName || rulePrompt)

const checkedIn = <Name extends string>(fields: URLSearchParams, names: readonly Name[], prefix = '') =>
  Object.fromEntries(names.map((name) => [name, fields.has(`${prefix}${name}`)])) as Record<Name, boolean>

/** The page on which an admin sets what members may do: elsewhere the organization's portal has it. */
export const addOrganizationRulesPage = (
  router: Router,
  organizations: Organizations,
  presence: Presence,
): void => {
  const show = (request: Request, isSaved: boolean) => {
    const frame = frameFor(request)
    const texts = frame.texts.organizationRules
    const { all } = organizations
    const chosen = all.length === 1 ? all[0] : all.find(({ id }) => id === request.query.get('id'))
    const links = all.map(
      ({ id, name }) => html`<li><a href="${ORGANIZATION_RULES_PATH}?id=${id}">${name}</a></li>`,
    )
    const content = chosen
      ? html`<p>${texts.intro}</p>
          ${isSaved && html`<p role="status"><strong>${texts.saved}</strong></p>`}
          ${form(texts, chosen, organizations.everybodyIn(chosen.id))}`
      : html`<ul class="phrases">${joined(links)}</ul>${all.length === 0 && html`<p>${texts.none}</p>`}`
    return pageReply(frame, page(frame, chosen?.name ?? texts.title, content))
  }

  router.on('GET', ORGANIZATION_RULES_PATH, (request) => show(request, false))
  router.on('POST', ORGANIZATION_RULES_PATH, async (request) => {
    const id = request.query.get('id') ?? ''
    const fields = new URLSearchParams(request.body.toString('utf8'))
    const read = rulesSchema.safeParse({
      ...checkedIn(fields, extensionPolicies),
      automationRules: readRules(fields),
    })
    // A page of somebody else sent it, or nobody's form.
    if (!isOwnForm(request) || !read.success) return show(request, false)
    await organizations.setRules(id, read.data, (memberId) =>
      checkedIn(fields, extensionRights, `${memberId} `),
    )
    for (const accountId of organizations.accountsIn(id)) {
      const changed = organizations
        .membershipsOf(accountId)
        .filter(({ organizationId }) => organizationId === id)
      presence.tell({ accountId }, 'OrganizationMembershipsUpdated', changed)
    }
    return show(request, true)
  })
}
