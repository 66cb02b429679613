/** What the AI history keeps of a run, and how a run goes on with it. */
export { type Conversation, interruptedTurn, newConversation } from './conversation.ts'
export { LastConversation } from './last-conversation.ts'
export {
  buildContinuationSession,
  closeSession,
  fillSession,
  shouldSaveWorkflowRun,
  startSession,
} from './session.ts'
