import { z } from 'zod'
import { actsOfText, typedLinesOf } from '../consent/index.ts'
import { contentRef, savedContentOf, unknownContent } from '../content/index.ts'
import { findField, focusField, guardTypingTarget } from '../screen/index.ts'
import { defineTool, failed, type ToolAnswer, type ToolContext } from '../tools/index.ts'

/** Longer texts are pasted: typing them takes long, and whoever waits might touch a key meanwhile. */
const TYPED_CHARS = 1000

/** Nothing gets lost: a text that finds no place waits on the clipboard. */
const bringToFocusedApp = async (
  context: ToolContext,
  how: 'type-text' | 'paste-text',
  text: string,
  verb: string,
): Promise<ToolAnswer> => {
  const refusal = await guardTypingTarget(context)
  if (refusal) return refusal
  const { callHost, agreedApp } = context
  typedLinesOf(context).add(text)
  if (await callHost(how, text, agreedApp)) return `${verb} ${text.length} characters.`
  await callHost('copy-text', text)
  return {
    text: 'Failed to type text. Text has been copied to the clipboard.',
    status: 'executing-type-focus-block',
  }
}

const typeIntoFocusedApp = (context: ToolContext, text: string): Promise<ToolAnswer> =>
  bringToFocusedApp(context, text.length < TYPED_CHARS ? 'type-text' : 'paste-text', text, 'Typed')
export const pasteIntoFocusedApp = (context: ToolContext, text: string): Promise<ToolAnswer> =>
  bringToFocusedApp(context, 'paste-text', text, 'Pasted')

const typeText = defineTool({
  name: 'type_text',
  input: z.object({ text: z.string(), ref: z.string().optional().describe('The field, such as e9') }),
  touches: ({ ref }) => (ref?.trim() ? 'program in front' : 'field in front'),
  brings: 'nothing',
  acts: ({ text, ref }, context) =>
    text.trim()
      ? actsOfText(context, text, { isArgument: true, field: findField(context, ref)?.name })
      : failed('Error: Text to type cannot be empty.'),
  run: async ({ text, ref }, context) => {
    return (ref?.trim() && (await focusField(context, ref))) || typeIntoFocusedApp(context, text)
  },
})

/** The text that a call means; empty when there is none. */
export const savedTextOf = (context: ToolContext, reference: string | undefined): string =>
  savedContentOf(context).resolveStoredContent(context, undefined, reference).content

const typeStoredContent = defineTool({
  name: 'type_stored_content',
  input: z.object({ contentRef }),
  touches: () => 'field in front',
  brings: 'nothing',
  acts: (input, context) => actsOfText(context, savedTextOf(context, input.contentRef)),
  run: async ({ contentRef: reference }, context) => {
    const content = savedTextOf(context, reference)
    if (content) return typeIntoFocusedApp(context, content)
    return reference
      ? unknownContent(reference)
      : failed('Error: nothing has been saved yet that could be typed.')
  },
})

export const typingTools = [typeText, typeStoredContent]
