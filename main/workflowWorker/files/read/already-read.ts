import { basename } from 'node:path'
import type { SavedContent } from '../../content/index.ts'
import { failed, type ToolFailure } from '../../tools/index.ts'

/** Leads the model to what it has from a file already. */
export const alreadyReadMessage = (tool: string, content: SavedContent, path: string): ToolFailure => {
  const item = content.items.findLast(({ url }) => url === path)
  const where = item
    ? `Its full text is saved as "${item.id}" — pass contentRef "${item.id}" to get_stored_content if you need it again.`
    : 'Use list_stored_content to find its saved text.'
  return failed(`Error (${tool}): "${basename(path)}" was already read in this workflow. ${where}`)
}
