import { stripAppExtension } from '#shared/app-names'
import type { Automation } from './automation/index.ts'

const wordsOf = (name: string): string[] =>
  stripAppExtension(name)
    .replace(/\([^)]*\)/g, ' ')
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean)

/** Titles end with the program's name: "Report.docx - Word" is a window of Microsoft Word. */
export const windowTitleNamesApp = (title: string, appName: string): boolean => {
  const names = wordsOf(appName)
  if (names.length > 1 && names[0] === 'microsoft') names.shift()
  if (names.length === 0) return false
  const lastPiece = title.split(/\s+[-–—|]\s+/).at(-1) ?? ''
  const ending = wordsOf(lastPiece).slice(-names.length)
  return ending.length === names.length && ending.every((word, index) => word === names[index])
}

type Windows = Pick<Automation, 'getWindows' | 'getWindowTitle' | 'focusWindow' | 'bringAppForward'>

const titleOf = async (windows: Windows, window: number): Promise<string> => windows.getWindowTitle(window)

const findAppWindow = async (windows: Windows, appName: string): Promise<number | undefined> => {
  for (const window of await windows.getWindows()) {
    const title = await titleOf(windows, window).catch(() => '')
    if (windowTitleNamesApp(title, appName)) return window
  }
  return undefined
}

export const hasAppWindow = async (windows: Windows, appName: string): Promise<boolean> =>
  (await findAppWindow(windows, appName)) !== undefined

/** Brings the program's first window to the front; false when it has none, or when that stays behind others. */
export const focusAppWindow = async (windows: Windows, appName: string): Promise<boolean> => {
  if (windows.bringAppForward) return windows.bringAppForward(appName)
  const window = await findAppWindow(windows, appName)
  return window !== undefined && (await windows.focusWindow(window)) !== false
}
