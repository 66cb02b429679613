import { useCurrentDeviceStore } from '#renderer/controls'
import { getOS, invokeFromRenderer } from '#renderer/messaging'
import { getCursorFocusApp } from '#shared/accessibility'
import type { PanelContextValue } from '../modes/index.ts'

/** How long a program gets to put on the clipboard what it was told to copy. */
const COPY_MS = 500

const readClipboard = async () => (await invokeFromRenderer('computer-read-text')).trim()
const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** For programs that don't tell what is selected in them. Without the keyboard there it leaves all as it is. */
const copySelection = async (): Promise<string> => {
  const { currentApp, previousApp } = useCurrentDeviceStore.getState()
  const isSafe = await invokeFromRenderer('panel-blur', getCursorFocusApp(currentApp, previousApp))
  if (!isSafe) return ''
  const before = await readClipboard()
  const keys = [getOS() === 'MacOS' ? 'command' : 'control', 'c']
  await invokeFromRenderer('output-perform', {
    type: 'press-keys',
    keys,
    holdTimeMilliseconds: 0,
    isLatch: false,
  })
  await pause(COPY_MS)
  const after = await readClipboard()
  if (after && after !== before) await invokeFromRenderer('computer-clear-clipboard')
  return after
}

const readSelection = async (): Promise<string> =>
  (await invokeFromRenderer('accessibility-selected-text'))?.trim() || copySelection()

const textOf = async (context: PanelContextValue | null): Promise<string> => {
  if (context?.source === 'other') return context.customText?.trim() ?? ''
  return context?.source === 'clipboard' ? readClipboard() : ''
}

/** The text that a task is about: what the person chose, else what is selected in their program; or null. */
export const resolveContext = async (context: PanelContextValue | null): Promise<string | null> =>
  (await textOf(context)) || (await readSelection()) || null
