/** Where people write what they would otherwise say. */
export { returnText, showNotice, withdrawNotice } from './notice.ts'
export { PanelInputShell } from './panel-input-shell.tsx'
export { StopsInField } from './stops-in-field.tsx'
export { submitCommand } from './submit-command.ts'
export { useKeptDraft } from './use-kept-draft.ts'
export { useTextOutcomes } from './use-text-outcomes.ts'
