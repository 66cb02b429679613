/**
 * What people see of the assistant's work: its steps, its questions, and what it brought.
 *
 * For others:
 * - `WorkflowMarkdownView`: a text of the assistant, which loads nothing and leads only to the web
 */

export { CollapsibleBox } from './markdown/clamp.tsx'
export { WorkflowMarkdownView } from './markdown/markdown-view.tsx'
export { BiDirectionalMessageRow, MessageContent, UnderBubble } from './messages/bubbles.ts'
export { WorkflowHistoryTurn, WorkflowTurnAnswer, WorkflowTurnContent } from './messages/history-turn.tsx'
export { WorkflowMessageBlock } from './messages/message-block.tsx'
export { PromptBubble } from './messages/prompt-bubble.tsx'
export { WorkflowToolApprovalCard } from './requests/approval-card.tsx'
export { WorkflowQuestionForm } from './requests/question-form.tsx'
export { spokenApproval, spokenQuestion } from './requests/spoken-requests.ts'
export { WorkflowFailureView } from './status/failure.tsx'
export { InterruptedRunNotice, WorkflowUnavailableNotice } from './status/notices.tsx'
export { WorkflowRunHeader } from './status/run-header.tsx'
export { WorkflowStatusLine } from './status/status-line.tsx'
export { splitStepsForDisplay } from './steps/nodes.ts'
export { WorkflowStepsSummary } from './steps/steps-summary.tsx'
export { stepsSummary } from './steps/tool-texts.ts'
