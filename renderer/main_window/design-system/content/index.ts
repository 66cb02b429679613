/** What pages and cards are set in: columns, headings, captions, tags, and the landing pages' look. */
export { ErrorText, FieldLabel, FieldSetLabel } from './captions.ts'
export * from './cards.ts'
export * from './landing.ts'
export * from './page.ts'
export { Tag } from './tag.tsx'
