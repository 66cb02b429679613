import { z } from 'zod'
import { count, defineTool, failed, harmless, nothing } from '../tools/index.ts'
import { combineContentItems } from './combine.ts'
import { showContent } from './file-reads.ts'
import { TOOL_RESULT_CAP } from './limits.ts'
import { unknownContent } from './reference.ts'
import { savedContentOf } from './saved-content.ts'

const getStoredContent = defineTool({
  name: 'get_stored_content',
  isGathering: true,
  input: z.object({
    contentRef: z.string().describe('Id, such as s1'),
    from: count().describe('Character to read on from'),
  }),
  // Whoever saved it has brought it.
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ contentRef, from = 0 }, context) => {
    const items = savedContentOf(context).getContentItems(contentRef)
    if (items.length === 0) return unknownContent(contentRef)
    const text = combineContentItems(items)
    if (from > 0 && from >= text.length)
      return failed(`Error: "${contentRef}" has only ${text.length} characters.`)
    for (const { id } of items) context.notes.consumedIds.add(id)
    return showContent(items.map(({ id }) => id).join(','), text, from)
  },
})

const listStoredContent = defineTool({
  name: 'list_stored_content',
  input: z.object({}),
  // Whoever saved it has brought it.
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async (_input, context) => {
    const { items } = savedContentOf(context)
    if (items.length === 0) return 'Nothing has been saved yet.'
    const lines = items.map(
      ({ id, label, text, url }) => `${id}: ${label} (${text.length} characters)${url ? `, ${url}` : ''}`,
    )
    // The newest are those that the model most likely looks for.
    while (lines.join('\n').length > TOOL_RESULT_CAP) lines.shift()
    return lines.join('\n')
  },
})

export const contentTools = [getStoredContent, listStoredContent]
