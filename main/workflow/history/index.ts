/** What the AI history keeps of a run, and how a run goes on with it. */
export {
  beforeLastRun,
  type Conversation,
  interruptedTurn,
  newConversation,
  withUnheardGoal,
} from './conversation.ts'
export { conversationOf } from './restore.ts'
export {
  buildContinuationSession,
  closeSession,
  fillSession,
  shouldSaveWorkflowRun,
  startSession,
} from './session.ts'
