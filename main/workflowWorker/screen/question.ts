import { findQuestion, isBrowserApp } from '#shared/screen-summary'
import type { ToolContext } from '../tools/index.ts'
import { captureScreen, OUTLINE_NODES } from './capture.ts'

/**
 * What the program in front asks in a window of its own, such as "Send it?". To look takes a moment, and only matters
 * after strangers' words. A browser shows pages, which are judged as such.
 */
export const questionInFront = async (context: ToolContext): Promise<string | undefined> => {
  const { hasReadForeign, screen } = context
  if (!hasReadForeign || isBrowserApp(screen.current.appName ?? '')) return undefined
  return findQuestion(await captureScreen(context, OUTLINE_NODES)) ?? undefined
}
