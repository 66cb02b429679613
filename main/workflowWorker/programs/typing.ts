import { z } from 'zod'
import { savedContentOf } from '../content/index.ts'
import { defineTool, type ToolAnswer, type ToolContext } from '../tools/index.ts'

/** Longer texts are pasted: typing them takes long, and whoever waits might touch a key meanwhile. */
const TYPED_CHARS = 1000

/** Nothing gets lost: a text that finds no place waits on the clipboard. */
const bringToFocusedApp = async (
  { callHost }: ToolContext,
  how: 'type-text' | 'paste-text',
  text: string,
): Promise<ToolAnswer> => {
  if (await callHost(how, text))
    return `${how === 'type-text' ? 'Typed' : 'Pasted'} ${text.length} characters.`
  await callHost('copy-text', text)
  return {
    text: 'Failed to type text. Text has been copied to the clipboard.',
    status: 'executing-type-focus-block',
  }
}

const typeIntoFocusedApp = (context: ToolContext, text: string): Promise<ToolAnswer> =>
  bringToFocusedApp(context, text.length < TYPED_CHARS ? 'type-text' : 'paste-text', text)
export const pasteIntoFocusedApp = (context: ToolContext, text: string): Promise<ToolAnswer> =>
  bringToFocusedApp(context, 'paste-text', text)

const typeText = defineTool({
  name: 'type_text',
  input: z.object({ text: z.string() }),
  run: async ({ text }, context) =>
    text.trim() ? typeIntoFocusedApp(context, text) : 'Error: Text to type cannot be empty.',
})

export const contentRef = z.string().optional().describe('Id of saved content, such as s1')

export const unknownContent = (reference: string): string =>
  `Error: no saved content with id "${reference}". Use list_stored_content to see available ids.`

const typeStoredContent = defineTool({
  name: 'type_stored_content',
  input: z.object({ contentRef }),
  run: async ({ contentRef: reference }, context) => {
    const saved = savedContentOf(context)
    if (reference && saved.getContentItems(reference).length === 0) return unknownContent(reference)
    const { content } = saved.resolveStoredContent(context, undefined, reference)
    return content
      ? typeIntoFocusedApp(context, content)
      : 'Error: nothing has been saved yet that could be typed.'
  },
})

export const typingTools = [typeText, typeStoredContent]
