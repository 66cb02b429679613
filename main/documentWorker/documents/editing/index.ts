/** Finding and changing texts in a document without touching anything else in it. */
export { describeChange } from './describe-change.ts'
export { type BlockKind, type DocumentBlock, DocumentText } from './document-text.ts'
export { findTextIn } from './find-text.ts'
export { type Fragment, inlinePieces, keepParagraph, type Look } from './inline-pieces.ts'
export type { Renderer } from './renderer.ts'
export { DocumentEditor } from './replace-text.ts'
export { rowsOf } from './rows-of.ts'
export { FULL_CELLS, mostKept, SEVERAL_LOOKS, TooComplexError } from './too-complex.ts'
