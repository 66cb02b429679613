/** What becomes of a text when the person leaves that to the panel. */
export { AutoWorkflowUnavailableNotice } from './auto-workflow-unavailable-notice.tsx'
export { HelpAnswerCard } from './help-answer-card.tsx'
export { useAutoMode } from './use-auto-mode.ts'
