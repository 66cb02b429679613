import { createLogger } from '#main/node'
import type { ToolContext } from '../tools/index.ts'

const logger = createLogger('[DesktopToolsService]')

/** A program that is there already needs less to come to the front. */
const APP_SETTLE_MS = 3000

/** Brings the program back in which the assistant worked, if the person has gone to another one since. */
export const returnToApp = async (
  { callHost, screen, signal }: ToolContext,
  appName: string | undefined,
): Promise<void> => {
  const { current, changeCount } = screen
  if (!appName || appName === current.appName) return
  try {
    if (await callHost('open-app', appName)) await screen.waitForChange(changeCount, APP_SETTLE_MS)
  } catch {
    signal.throwIfAborted()
    logger.warn('could not return to the app after a question')
  }
}
