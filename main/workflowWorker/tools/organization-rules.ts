import { findBlockRule } from '#shared/automation'
import { toolFacts } from '#shared/workflow'
import type { ToolContext } from './context.ts'
import type { Tool, ToolRefusal } from './tool.ts'

const getAppDomainBlockedMessage = (
  { appOrDomain, rulePrompt }: NonNullable<ReturnType<typeof findBlockRule>>,
  label: string,
): string => {
  const why = appOrDomain
    ? `interacting with "${appOrDomain}" is blocked by the organization.`
    : 'it is blocked by an organization rule.'
  const quote = rulePrompt && ` The rule says: "${rulePrompt}".`
  return `Cannot "${label}", ${why}${quote} Use respond_to_user to tell the user that their organization's policy blocked this step${rulePrompt && ', quoting the rule,'} and that their organization admin can change it. Do not retry it or ask the user for a different file or location.`
}

/** What came to the front a moment ago may not have been told yet, so it is looked at. */
const programInFront = async ({
  screen,
  callHost,
}: Pick<ToolContext, 'screen' | 'callHost'>): Promise<readonly (string | undefined)[]> => {
  const { appName, domain } = screen.current
  const now = await callHost('get-app-in-front').catch(() => null)
  return now ? [now.appName, now.site] : [appName, domain]
}

/**
 * What a tool answers where the organization forbids it; null where it may work. Without names it is about the
 * program in front. Most tools name what they touch in their definition, and needn't ask.
 */
export const isAppOrDomainBlocked = async (
  context: Pick<ToolContext, 'settings' | 'screen' | 'callHost'>,
  toolName: Tool['name'],
  names?: readonly (string | undefined)[],
  command?: string,
): Promise<ToolRefusal | null> => {
  const rules = context.settings.automationRules
  if (!rules.some(({ ruleType }) => ruleType === 'Block')) return null
  const rule = findBlockRule(rules, names ?? (await programInFront(context)), command)
  if (!rule) return null
  const label = toolFacts(toolName).title
  return {
    text: getAppDomainBlockedMessage(rule, label),
    status: 'executing-org-block',
    details: { toolName: label, ...rule },
  }
}
