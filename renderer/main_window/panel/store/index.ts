/** The state of the panel, for the panel itself and for windows that open it. */
export { DesktopPanelProvider } from './desktop-panel-provider.tsx'
export { useDesktopPanelStore } from './desktop-panel-store.ts'
export { type BegunRequest, type FollowUp, isMissed, isReadyRequest, isUnfinished } from './drafts.ts'
export {
  answerModelQuestion,
  askForModel,
  isModelSettled,
  lookForOffer,
  mayUseModel,
  useModelOfferStore,
} from './model-question.ts'
export { MIDDLE } from './place.ts'
export { beginReadyRequest, begunRequest, takeBackRequest, takeUpRequest } from './requests.ts'
