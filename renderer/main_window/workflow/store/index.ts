/** What this window knows of the assistant's runs. Who shows one reads `useWorkflowStore`. */
export { isWorkflowUnavailableForRam } from './capability.ts'
export type { ChosenFile, QuestionDraft } from './question-draft.ts'
export { inactiveStatus, type WorkflowUserInput } from './records.ts'
export { useWorkflowStore, type WorkflowState } from './workflow-store.ts'
