import { z } from 'zod'
import { pickBestNameMatch } from '#shared/path-scope'
import { defineTool } from '../tools/index.ts'

const openApp = defineTool({
  name: 'open_app',
  input: z.object({ appName: z.string() }),
  run: async ({ appName }, { callHost }) => {
    const name = appName.trim()
    if (!name) return 'Error: The name of an app is required.'
    if (await callHost('open-app', name)) return `Opened "${name}".`
    const { suggestions } = pickBestNameMatch(name, await callHost('list-installed-apps'))
    const nearby = suggestions.length > 0 ? ` Did you mean ${suggestions.join(', ')}?` : ''
    return `Error: "${name}" could not be opened.${nearby || ' get_installed_apps lists what there is.'}`
  },
})

const listOf = (names: readonly string[]): string =>
  [...new Set(names)].sort((one, other) => one.localeCompare(other)).join(', ')

const getInstalledApps = defineTool({
  name: 'get_installed_apps',
  input: z.object({}),
  run: async (_input, { callHost }) =>
    listOf(await callHost('list-installed-apps')) || 'Error: The installed apps are not known.',
})

const getRunningAppNames = defineTool({
  name: 'get_running_app_names',
  input: z.object({}),
  run: async (_input, { callHost }) => {
    const names = listOf(await callHost('list-running-apps'))
    const inFront = await callHost('get-app-in-front')
    return `${names || 'No app is running.'}${inFront ? `\nIn front: ${inFront}` : ''}`
  },
})

export const programTools = [openApp, getInstalledApps, getRunningAppNames]
