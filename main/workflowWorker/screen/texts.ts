import { z } from 'zod'
import { EnclosingUnit, type TextQuery } from '#shared/accessibility'
import { describeUiState } from '#shared/screen-summary'
import { readingInFront } from '../consent/index.ts'
import { savedContentOf, showContent } from '../content/index.ts'
import { defineTool, failed, type ToolContext } from '../tools/index.ts'

/** There is no unit for a sentence: it is widened to its line. */
const units = {
  character: EnclosingUnit.Character,
  format: EnclosingUnit.Format,
  word: EnclosingUnit.Word,
  sentence: EnclosingUnit.Line,
  paragraph: EnclosingUnit.Paragraph,
  page: EnclosingUnit.Page,
  document: EnclosingUnit.Document,
} as const

const textUnits = Object.keys(units) as (keyof typeof units)[]
const query = {
  searchText: z.string(),
  unit: z.enum(textUnits).optional().describe('What to take around it'),
}

const addEnclosingUnitToRequest = (unit: keyof typeof units | undefined, request: TextQuery): TextQuery =>
  unit ? { ...request, extensionType: units[unit] } : request

const placeOf = ({ screen }: ToolContext): string => describeUiState(screen.current)

/** Keeps what was read, so that other tools can take it. */
const show = (context: ToolContext, label: string, text: string): string => {
  const item = { kind: 'observed', label: `${label} in ${placeOf(context)}`, text } as const
  return showContent(savedContentOf(context).registerContent(context, item).id, text)
}

const getDocumentContent = defineTool({
  name: 'get_document_content',
  input: z.object({}),
  touches: () => 'program in front',
  brings: 'private',
  acts: readingInFront,
  run: async (_input, context) => {
    const text = (await context.callHost('read-open-document'))?.trim()
    return text
      ? show(context, 'Document', text)
      : `There is no document with text in ${placeOf(context)}. Try read_screen_text.`
  },
})

const getSelectedText = defineTool({
  name: 'get_selected_text',
  input: z.object({}),
  touches: () => 'program in front',
  brings: 'private',
  acts: readingInFront,
  run: async (_input, context) => {
    const text = (await context.callHost('read-selected-text'))?.trim()
    return text ? show(context, 'Selected text', text) : `No text is selected in ${placeOf(context)}.`
  },
})

const findAllText = defineTool({
  name: 'find_all_text',
  input: z.object(query),
  touches: () => 'program in front',
  isGathering: true,
  brings: 'private',
  acts: readingInFront,
  run: async ({ searchText, unit }, context) => {
    if (!searchText.trim()) return failed('Error: A text to look for is required.')
    const found = await context.callHost('find-text', addEnclosingUnitToRequest(unit, { searchText }))
    if (found.length === 0) return `"${searchText}" was not found in ${placeOf(context)}.`
    const times = found.length === 1 ? 'once' : `${found.length} times`
    const list = found.map((text, index) => `${index + 1}. ${text}`).join('\n')
    return `Found ${times}.\n${show(context, `"${searchText}"`, list)}`
  },
})

const findAndSelectText = defineTool({
  name: 'find_and_select_text',
  input: z.object({ ...query, direction: z.enum(['forward', 'backward']).optional() }),
  touches: () => 'program in front',
  brings: 'private',
  acts: readingInFront,
  run: async ({ searchText, unit, direction = 'forward' }, context) => {
    if (!searchText.trim()) return failed('Error: A text to look for is required.')
    const request = addEnclosingUnitToRequest(unit, { searchText })
    return (await context.callHost('select-text', request, direction))
      ? `Selected "${searchText}".`
      : failed(`Error: "${searchText}" was not found in ${placeOf(context)}.`)
  },
})

export const documentTextTools = [getDocumentContent, getSelectedText, findAllText, findAndSelectText]
