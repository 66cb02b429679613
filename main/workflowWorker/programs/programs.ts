import { z } from 'zod'
import { isNorvanta } from '#shared/accessibility'
import { findAppName, isSameAppName } from '#shared/app-names'
import { systemClock, wait } from '#shared/lib'
import { pickBestNameMatch } from '#shared/path-scope'
import { defineTool, failed, harmless, pending, type ToolContext } from '../tools/index.ts'

/** The window of a program comes a while after it was started; of a large one after many seconds. */
const APP_SETTLE_MS = 10_000
const LOOK_EVERY_MS = 100

/** Whatever is typed next belongs into the program that was opened. */
const comesToFront = async (
  { callHost, signal }: ToolContext,
  name: string,
  before: string | undefined,
): Promise<boolean> => {
  // Our own windows never count as the program in front.
  const end = systemClock.now() + (isNorvanta(name) ? 0 : APP_SETTLE_MS)
  do {
    const now = (await callHost('get-app-in-front'))?.appName
    // Some windows bear another name than their program, and then only the change tells.
    if (now !== undefined && (now !== before || findAppName(name, [now]))) return true
    await wait(systemClock, LOOK_EVERY_MS, signal)
  } while (systemClock.now() < end)
  return false
}

const openApp = defineTool({
  name: 'open_app',
  input: z.object({ appName: z.string() }),
  touches: ({ appName }) => [appName],
  brings: 'nothing',
  acts: harmless,
  run: async ({ appName }, context) => {
    const { callHost } = context
    const name = appName.trim()
    if (!name) return failed('Error: The name of an app is required.')
    const before = (await callHost('get-app-in-front'))?.appName
    // Some programs have no entry in the system, and no window of their name, but the person is in them already.
    const isThere = before !== undefined && isSameAppName(name, before)
    if ((await callHost('open-app', name)) || isThere)
      return (await comesToFront(context, name, before))
        ? `Opened "${name}".`
        : pending(`Opened "${name}", but its window is not in front yet.`)
    const { suggestions } = pickBestNameMatch(name, await callHost('list-installed-apps'))
    const nearby = suggestions.length > 0 ? ` Did you mean ${suggestions.join(', ')}?` : ''
    return failed(
      `Error: "${name}" could not be opened.${nearby || ' get_installed_apps lists what there is.'}`,
    )
  },
})

const listOf = (names: readonly string[]): string =>
  [...new Set(names)].sort((one, other) => one.localeCompare(other)).join(', ')

const getInstalledApps = defineTool({
  name: 'get_installed_apps',
  input: z.object({}),
  brings: 'nothing',
  acts: harmless,
  run: async (_input, { callHost }) =>
    listOf(await callHost('list-installed-apps')) || failed('Error: The installed apps are not known.'),
})

const getRunningAppNames = defineTool({
  name: 'get_running_app_names',
  input: z.object({}),
  brings: 'nothing',
  acts: harmless,
  run: async (_input, { callHost }) => {
    const names = listOf(await callHost('list-running-apps'))
    const inFront = await callHost('get-app-in-front')
    return `${names || 'No app is running.'}${inFront ? `\nIn front: ${inFront.appName}` : ''}`
  },
})

export const appTools = [openApp, getInstalledApps, getRunningAppNames]
