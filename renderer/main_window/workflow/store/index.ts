/** What this window knows of the assistant's runs. Who shows one reads `useWorkflowStore`. */
export { followPastes, forgetPastes, notePasted, pastedIn } from './pasted-texts.ts'
export type { ChosenFile, QuestionDraft } from './question-draft.ts'
export { selectHasRunBegun, selectIsRunBusy, selectIsRunOpen, selectIsRunWaiting } from './run-state.ts'
export { useWorkflowStore } from './workflow-store.ts'
