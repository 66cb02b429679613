/** Screens and questions that every window can fall into. */
export { ErrorLandingPage } from './error-landing-page.tsx'
export { UnsavedChangesDialog } from './unsaved-changes-dialog.tsx'
