import { z } from 'zod'
import type { SnapshotNode } from '#shared/accessibility'
import { buildScreenText, describeUiState, isPageLoading } from '#shared/screen-summary'
import { readingInFront } from '../consent/index.ts'
import { contentPreview, MAX_FILE_READ_BYTES, savedContentOf } from '../content/index.ts'
import { count, defineTool, failed, type ToolContext } from '../tools/index.ts'
import { captureScreen, OUTLINE_NODES, SHOWN_CHARS, TEXT_NODES, UI_STEP_RETRY_MS } from './capture.ts'
import { screenRefsOf } from './screen-refs.ts'

const listNames = async (context: ToolContext): Promise<string> => {
  const { callHost, screen, signal } = context
  const names = await callHost('list-control-names').catch(() => [])
  signal.throwIfAborted()
  screenRefsOf(context).outline([])
  const place = describeUiState(screen.current)
  return names.length > 0
    ? `${names.length} interactive elements in ${place} (this app could not be read in detail, so there are no refs: click by exact name):\n${names.join(', ')}`
    : `${place} could not be read just now. Look again with get_all_interactive_elements in a moment, or read its text with read_screen_text.`
}

/** A window that has just opened may show nothing yet. */
const lookAtScreen = async (context: ToolContext, maxNodes: number): Promise<readonly SnapshotNode[]> => {
  const { changeCount } = context.screen
  const nodes = await captureScreen(context, maxNodes)
  if (nodes.length > 0) return nodes
  await context.screen.waitForChange(changeCount, UI_STEP_RETRY_MS)
  return captureScreen(context, maxNodes)
}

const getAllInteractiveElements = defineTool({
  name: 'get_all_interactive_elements',
  input: z.object({}),
  touches: () => 'program in front',
  brings: 'private',
  acts: readingInFront,
  run: async (_input, context) => {
    const nodes = await lookAtScreen(context, OUTLINE_NODES)
    if (nodes.length === 0) return listNames(context)
    const { text } = screenRefsOf(context).outline(nodes, { maxChars: SHOWN_CHARS })
    return isPageLoading(nodes)
      ? `The page is still loading; look again in a moment if what you need is missing.\n${text}`
      : text
  },
})

/** Other tools can take all of it, and the model finds it again when it has lost the beginning. */
const keepText = (
  context: ToolContext,
  title: string,
  nodes: readonly SnapshotNode[],
  section: string,
): void => {
  const { text } = buildScreenText(nodes, { section, maxChars: MAX_FILE_READ_BYTES })
  if (!text) return
  const label = `Text on the screen: ${contentPreview(title, 60)}`
  savedContentOf(context).registerContent(context, { kind: 'observed', label, text })
}

const readScreenText = defineTool({
  name: 'read_screen_text',
  input: z.object({
    from: count().describe('Character to read on from'),
    section: z.string().optional().describe('Part of the screen to read'),
  }),
  touches: () => 'program in front',
  isGathering: true,
  brings: 'private',
  acts: readingInFront,
  run: async ({ from = 0, section = '' }, context) => {
    const nodes = await lookAtScreen(context, TEXT_NODES)
    const [window] = nodes
    if (!window)
      return failed(
        `Could not read the screen in ${describeUiState(context.screen.current)}. Try get_document_content.`,
      )
    const page = buildScreenText(nodes, { offset: from, section, maxChars: SHOWN_CHARS })
    const { text, totalChars, nextOffset, sectionFound } = page
    if (from === 0) keepText(context, window.name, nodes, section)
    const isPart = sectionFound && section.trim() !== ''
    const place = describeUiState({ appName: window.appName, title: window.name })
    const same = isPart ? ' and the same section' : ''
    return [
      ...(sectionFound
        ? []
        : [`There is no part of the screen named "${section}", so this is the whole screen.`]),
      ...(text
        ? [`Text in ${place}${isPart ? ` — "${section}"` : ''}:`, text]
        : [`There is no readable text in ${place}.`]),
      ...(nextOffset === null
        ? []
        : [
            `…more text follows (${totalChars} characters in all). Call read_screen_text with from=${nextOffset}${same} to read on.`,
          ]),
    ].join('\n')
  },
})

export const lookingTools = [getAllInteractiveElements, readScreenText]
