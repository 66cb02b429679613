import { existsSync, statSync } from 'node:fs'
import type { Locator } from 'playwright-core'
import { eventually, type Norvanta } from './norvanta.ts'

/** Names a file or folder in the system's dialog, which may miss the first letters while it opens. */
export const chooseFile = async (
  norvanta: Norvanta,
  path: string,
  open: () => Promise<unknown>,
  result: Locator,
): Promise<void> => {
  const dialog = ['--onlyvisible', '--class', 'zenity']
  await eventually(`"${path}" chosen`, async () => {
    if (!(await norvanta.onScreen('xdotool', 'search', ...dialog).catch(() => ''))) await open()
    await norvanta.onScreen('xdotool', 'search', '--sync', ...dialog)
    // A folder can only be named from within another one.
    const isFolder = existsSync(path) && statSync(path).isDirectory()
    const keys = [...(isFolder ? ['alt+Home'] : []), 'ctrl+l', 'ctrl+a']
    await norvanta.onScreen('xdotool', 'key', '--delay', '500', ...keys)
    await norvanta.onScreen('xdotool', 'type', '--delay', '100', path)
    await norvanta.onScreen('xdotool', 'key', 'Return')
    return result.waitFor({ timeout: 5000 }).then(
      () => true,
      () => false,
    )
  })
}
