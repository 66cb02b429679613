/** How much a model can hold on this computer, and which models suit it. */
export { AiWorkflowsSignal } from './ai-workflows-signal.ts'
export { LastWindows } from './last-windows.ts'
export { logSlotContextDecision } from './log-decision.ts'
export { type LocalModelFiles, ModelRecommender } from './model-recommender.ts'
export {
  memoryTierLaunchSettings,
  type SlotContextDecision,
  type SlotContextRequest,
  SlotContexts,
} from './slot-contexts.ts'
