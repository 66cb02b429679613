/** Dialogs and their parts, and sections that open and close. */
export { CloseCross } from './close-cross.tsx'
export { ConfirmDialog, type ConfirmDialogProps } from './confirm-dialog.tsx'
export { DetailsSection } from './details-section.tsx'
export {
  /** @public */ Article,
  /** @public */ Details,
  /** @public */ Subtitle,
  /** @public */ Summary,
} from './details-styles.ts'
export { DialogActions } from './dialog-actions.tsx'
export * from './dialog-styles.ts'
export { RichDialog } from './rich-dialog.tsx'
