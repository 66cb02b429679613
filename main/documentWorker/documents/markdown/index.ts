/** What documents are made of, as a text in Markdown tells it. */
export { columnWidths, LETTERS_IN_LINE, needsWidePage } from './column-widths.ts'
export {
  canBeFollowed,
  type Inline,
  inlineText,
  isPlainText,
  parseInlines,
  plainMarkdown,
  specialSign,
} from './inlines.ts'
export { numericColumns } from './numeric-columns.ts'
export { type ListItem, type MarkdownBlock, parseMarkdown, splitRow } from './parse-markdown.ts'
export { textWidth } from './text-width.ts'
