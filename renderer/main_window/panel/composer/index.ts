/** Where people write what they would otherwise say. */
export { PanelInputShell } from './panel-input-shell.tsx'
export { useTextOutcomes } from './use-text-outcomes.ts'
