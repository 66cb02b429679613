/** What pages and cards are set in: columns, headings, captions and tags. */
export { ErrorText, FieldLabel, FieldSetLabel } from './captions.ts'
export * from './cards.ts'
export { InputChip, KeyCap } from './input-chip.ts'
export * from './page.ts'
export { Tag } from './tag.tsx'
