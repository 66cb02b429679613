import { findQuestion } from '#shared/screen-summary'
import type { ToolContext } from '../tools/index.ts'
import { captureScreen, OUTLINE_NODES } from './capture.ts'

/** What the program in front asks, such as "Send it?". To look takes a moment, and only matters after strangers' words. */
export const questionInFront = async (context: ToolContext): Promise<string | undefined> =>
  context.hasReadForeign
    ? (findQuestion(await captureScreen(context, OUTLINE_NODES)) ?? undefined)
    : undefined
