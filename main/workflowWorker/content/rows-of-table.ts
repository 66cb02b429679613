import type { SavedContent } from './saved-content.ts'

const ALL = ' — full CSV'
const SOME = ' — first rows'

/** What the rows are called that were found in a table, as a text with commas. */
export const labelOfRows = (label: string): string => `${label}${ALL}`

/** What a listing is called that has no room for all of them. */
export const labelOfSomeRows = (label: string): string => `${label}${SOME}`

/**
 * The rows that a text of the assistant stands for, with commas; null for any other text. A document shows them as
 * a table, and all of them where the assistant itself has seen only the first.
 */
export const rowsBehind = ({ items }: SavedContent, content: string): string | null => {
  const at = items.findLastIndex(({ text }) => text === content)
  const { label = '' } = items[at] ?? {}
  if (label.endsWith(ALL)) return content
  if (!label.endsWith(SOME)) return null
  const all = labelOfRows(label.slice(0, -SOME.length))
  return items.slice(at).find((item) => item.label === all)?.text ?? null
}
