import { isToolEnabled, type McpServer } from '#shared/extensions'

type Tools = Pick<McpServer, 'cachedTools' | 'disabledTools'>

const enabledTools = (server: Tools) => server.cachedTools.filter(({ name }) => isToolEnabled(server, name))

export const enabledToolCount = (server: Tools): number => enabledTools(server).length

/** How much of the model's window the tools of a server take. */
export const serverToolTokenTotal = (
  server: Tools,
  { onlyEnabled = false }: { onlyEnabled?: boolean } = {},
): number =>
  (onlyEnabled ? enabledTools(server) : server.cachedTools).reduce(
    (sum, { tokenEstimate = 0 }) => sum + tokenEstimate,
    0,
  )

/** Switches tools on or off, and gives all that are off then. */
export const chooseTools = (
  disabledTools: readonly string[],
  names: readonly string[],
  isOn: boolean,
): readonly string[] => {
  const others = disabledTools.filter((name) => !names.includes(name))
  return isOn ? others : [...others, ...names]
}
