import { z } from 'zod'
import { REPLY_TOOL } from '#shared/workflow'
import { defineTool, failed, harmless, nothing } from '../tools/index.ts'
import { pendingTableOf } from './pending-table.ts'
import { isContentRef, unknownContent } from './reference.ts'
import { savedContentOf } from './saved-content.ts'

/** Ends the run with the answer that the person reads. Long texts are named, not written once more. */
export const respondToUser = defineTool({
  name: REPLY_TOOL,
  input: z.object({
    message: z.string().optional().describe('The final answer, written for the user'),
    contentRef: z.string().optional().describe('Id of a saved text that is the answer, or its main part'),
  }),
  brings: 'nothing',
  touches: nothing,
  acts: harmless,
  run: async ({ message = '', contentRef = '' }, context) => {
    const named = savedContentOf(context).getContentItems(contentRef)
    // People would read an introduction without what it introduces.
    if (named.length === 0 && isContentRef(contentRef)) return unknownContent(contentRef)
    const { item: table } = pendingTableOf(context)
    const items = named.length > 0 || !table ? named : [table]
    const said = message.trim()
    if (items.length === 0 && !said)
      return failed('Error: there is nothing to answer with. Write the final answer into `message`.')
    for (const { id } of items) context.notes.consumedIds.add(id)
    context.notes.reply = { said, attachment: items.map(({ text }) => text.trim()).join('\n\n') }
    if (items.length === 0) return said
    const note = `[The user reads the saved text ${items.map(({ id }) => id).join(', ')}.]`
    return said ? `${said}\n\n${note}` : note
  },
})
