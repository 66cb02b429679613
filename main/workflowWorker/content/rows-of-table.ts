import type { SavedContent } from './saved-content.ts'

const MARK = ' — full CSV'

/** What the rows are called that were found in a table, as a text with commas. */
export const labelOfRows = (label: string): string => `${label}${MARK}`

/** Whether a text is such rows. A document shows them as a table. */
export const isRowsOfTable = ({ items }: SavedContent, content: string): boolean =>
  items.some(({ label, text }) => label.endsWith(MARK) && text === content)
