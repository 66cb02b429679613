import { escapeRegExp } from 'es-toolkit'
import type { AutomationRule, OrganizationMembership } from '#shared/cloud'

/** What a rule of an organization tells the assistant; its id is of interest only to those who change it. */
export type RuleForAssistant = Omit<AutomationRule, 'id'>

interface BlockRule {
  /** Empty when it holds everywhere. */
  readonly appOrDomain: string
  readonly rulePrompt: string
}

/** The rules of all organizations that somebody belongs to: one that forbids is enough. */
export const rulesOfOrganizations = (
  memberships: readonly Pick<OrganizationMembership, 'organization'>[],
): readonly AutomationRule[] => memberships.flatMap(({ organization }) => organization.automationRules ?? [])

/**
 * Whether a command line names a program or a domain: "mail" stands in "open -a Mail.app" and in the address
 * "https://mail.example", not in "cat e-mail.txt".
 */
const isNamedIn = (command: string, appOrDomain: string): boolean =>
  appOrDomain !== '' &&
  new RegExp(`(?<![\\w-])${escapeRegExp(appOrDomain)}(?![\\w-]|\\.(?!exe|app)\\w+(?:\\s|["']|$))`, 'i').test(
    command,
  )

/** The program or site of a rule as it is written there, and as addresses name it: "https://www.müller.example/shop". */
const formsOf = (appOrDomain: string): readonly string[] => {
  if (!appOrDomain.includes('.') || /\s/.test(appOrDomain)) return [appOrDomain]
  const site = appOrDomain.replace(/^(?:https?:\/\/)?(?:(?:\*|www)\.)?([^/?#]*?)\.?(?:[/?#].*)?$/, '$1')
  const address = `https://${site}`
  return URL.canParse(address) ? [appOrDomain, site, new URL(address).hostname] : [appOrDomain]
}

/** The first rule that forbids to work with one of these programs or domains, or with one that the command names. */
export const findBlockRule = (
  rules: readonly RuleForAssistant[],
  names: readonly (string | undefined)[],
  command = '',
): BlockRule | null => {
  const tested = names.map((name = '') => name.trim().toLowerCase()).filter((name) => name)
  for (const { ruleType, appOrDomainName, rulePrompt } of rules) {
    if (ruleType !== 'Block') continue
    const appOrDomain = appOrDomainName?.trim().toLowerCase() ?? ''
    // "mail" means the program "Mail" and mail.example; the program "Word" is meant by "microsoft word".
    const isMeant = formsOf(appOrDomain).some(
      (form) => tested.some((name) => name.includes(form) || form.includes(name)) || isNamedIn(command, form),
    )
    if (isMeant) return { appOrDomain, rulePrompt: rulePrompt?.trim() ?? '' }
  }
  return null
}
