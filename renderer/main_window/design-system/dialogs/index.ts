/** Dialogs and their parts, and sections that open and close. */
export { default as ConfirmDialog } from './confirm-dialog.tsx'
export { default as DetailsSection } from './details-section.tsx'
export { Article, Details, Subtitle, Summary } from './details-styles.ts'
export * from './dialog-styles.ts'
export { default as RichDialog } from './rich-dialog.tsx'
