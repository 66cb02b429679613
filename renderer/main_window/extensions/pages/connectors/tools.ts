import type { McpToolSummary } from '#shared/extensions'

const tokensOf = (tools: readonly McpToolSummary[]) =>
  tools.reduce((sum, { tokenEstimate = 0 }) => sum + tokenEstimate, 0)

/** How many of a server's tools the assistant may use, and how much of the model's window they take. */
export const toolFigures = (tools: readonly McpToolSummary[], disabledTools: readonly string[] = []) => {
  const enabled = tools.filter(({ name }) => !disabledTools.includes(name))
  return { count: enabled.length, tokens: tokensOf(enabled), allTokens: tokensOf(tools) }
}

/** Switches tools on or off, and gives all that are off then. */
export const chooseTools = (
  disabledTools: readonly string[],
  names: readonly string[],
  isOn: boolean,
): readonly string[] => {
  const others = disabledTools.filter((name) => !names.includes(name))
  return isOn ? others : [...others, ...names]
}
