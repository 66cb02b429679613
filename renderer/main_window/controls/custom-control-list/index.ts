/** Where people see and change what works with every profile: the controls of Norvanta and of each device. */
export { ConflictIndicatorsList } from './conflict-indicators-list.tsx'
export { CustomControlRow } from './custom-control-row.tsx'
export { CustomControlsPage } from './custom-controls-page.tsx'
export { ResetControlsQuestion } from './reset-controls-question.tsx'
export { ResetCustomControlsDialog } from './reset-custom-controls-dialog.tsx'
export { useControlConflicts } from './use-control-conflicts.ts'
