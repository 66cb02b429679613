/** The rows of most lists: one link or one button each, and the pieces that all rows are made of. */
export { ActionRow } from './action-row.tsx'
export { ExpandableCard } from './expandable-card.tsx'
export { ImageActionRow } from './image-action-row.tsx'
export { ImageLinkRow } from './image-link-row.tsx'
export * from './row-pieces.ts'
