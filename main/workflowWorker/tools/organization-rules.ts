import { toolFacts } from '#shared/workflow'
import type { AutomationRule } from '../protocol.ts'
import type { ToolContext } from './context.ts'
import type { Tool, ToolRefusal } from './tool.ts'

interface BlockRule {
  /** Empty when it holds everywhere. */
  readonly appOrDomain: string
  readonly rulePrompt: string
}

/** The first rule that forbids to work with one of these programs or domains. */
export const findBlockRule = (
  rules: readonly AutomationRule[],
  names: readonly (string | undefined)[],
): BlockRule | null => {
  const tested = names.map((name = '') => name.trim().toLowerCase()).filter((name) => name)
  for (const { ruleType, appOrDomainName, rulePrompt } of rules) {
    if (ruleType !== 'Block') continue
    const appOrDomain = appOrDomainName?.trim().toLowerCase() ?? ''
    // "mail" means the program "Mail" and mail.example; the program "Word" is meant by "microsoft word".
    if (tested.some((name) => name.includes(appOrDomain) || appOrDomain.includes(name)))
      return { appOrDomain, rulePrompt: rulePrompt?.trim() ?? '' }
  }
  return null
}

const getAppDomainBlockedMessage = ({ appOrDomain, rulePrompt }: BlockRule, label: string): string => {
  const why = appOrDomain
    ? `interacting with "${appOrDomain}" is blocked by the organization.`
    : 'it is blocked by an organization rule.'
  const quote = rulePrompt && ` The rule says: "${rulePrompt}".`
  return `Cannot "${label}", ${why}${quote} Use respond_to_user to tell the user that their organization's policy blocked this step${rulePrompt && ', quoting the rule,'} and that their organization admin can change it. Do not retry it or ask the user for a different file or location.`
}

/**
 * What a tool answers where the organization forbids it; null where it may work. Without names it is about the
 * program in front. Most tools name what they touch in their definition, and needn't ask.
 */
export const isAppOrDomainBlocked = (
  { settings, screen }: Pick<ToolContext, 'settings' | 'screen'>,
  toolName: Tool['name'],
  names: readonly (string | undefined)[] = [screen.current.appName, screen.current.domain],
): ToolRefusal | null => {
  const rule = findBlockRule(settings.automationRules ?? [], names)
  if (!rule) return null
  const label = toolFacts(toolName).title
  return {
    text: getAppDomainBlockedMessage(rule, label),
    status: 'executing-org-block',
    details: { toolName: label, ...rule },
  }
}
