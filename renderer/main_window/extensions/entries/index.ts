/** How a skill or a connector looks, as a card and opened: the same for both. */
export { EntryActions } from './entry-actions.tsx'
export { EntryCard, EntryCards } from './entry-card.tsx'
export { DetailSection, ExtensionDetailDialog } from './extension-detail-dialog.tsx'
export { provenanceLabel } from './provenance.ts'
