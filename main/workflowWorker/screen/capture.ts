import { createLogger } from '#main/node'
import type { SnapshotNode } from '#shared/accessibility'
import { systemClock, wait } from '#shared/lib'
import { isPageLoading } from '#shared/screen-summary'
import { TOOL_RESULT_CAP } from '../content/index.ts'
import type { ToolContext } from '../tools/index.ts'

const logger = createLogger('[ScreenCapture]:')

const PAGE_LOADING_RETRIES = 4
const PAGE_LOADING_WAIT_MS = 700
/** How long a window may take to show what comes next. */
export const UI_STEP_RETRY_MS = 2000

/** So many elements say what can be done in a window; to read all of it takes more. */
export const OUTLINE_NODES = 3000
export const TEXT_NODES = 6000

/** For an outline that nobody reads: also those that have to be scrolled to. */
export const ALL_CONTROLS = {
  maxElements: 1000,
  maxListItems: 200,
  maxChars: Number.POSITIVE_INFINITY,
  includeOffscreen: true,
}

/** Of a longer answer the model would miss the middle. What stands around a text takes some room too. */
export const SHOWN_CHARS = TOOL_RESULT_CAP - 400

/** What is on the person's screen, once the page there has loaded; nothing when it can't be read. */
export const captureScreen = async (
  { callHost, signal }: ToolContext,
  maxNodes: number,
): Promise<readonly SnapshotNode[]> => {
  for (let attempt = 1; ; attempt++) {
    const nodes = await callHost('read-screen', maxNodes).catch((error: unknown) => {
      signal.throwIfAborted()
      logger.warn('screen snapshot failed:', error instanceof Error ? error.message : '')
      return null
    })
    if (!nodes || attempt === PAGE_LOADING_RETRIES || !isPageLoading(nodes)) return nodes ?? []
    await wait(systemClock, PAGE_LOADING_WAIT_MS, signal)
  }
}
