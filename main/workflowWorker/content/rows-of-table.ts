import type { ToolContext } from '../tools/index.ts'
import { savedContentOf } from './saved-content.ts'

const MARK = ' — full CSV'

/** What the rows are called that were found in a table, as a text with commas. */
export const labelOfRows = (label: string): string => `${label}${MARK}`

const newListings = () => new Map<string, string>()

/** By the text of a listing, which may have no room for everything: all of its rows, with commas. */
export const wholeListingsOf = (context: Pick<ToolContext, 'forConversation'>) =>
  context.forConversation(newListings)

/**
 * The rows that a text of the assistant stands for, with commas; null for any other text. A document shows them as
 * a table, and all of them where the assistant itself has seen only the first.
 */
export const rowsBehind = (context: Pick<ToolContext, 'forConversation'>, content: string): string | null => {
  const isRows = savedContentOf(context).items.some(
    ({ label, text }) => label.endsWith(MARK) && text === content,
  )
  return isRows ? content : (wholeListingsOf(context).get(content) ?? null)
}
