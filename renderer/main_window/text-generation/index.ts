/** The texts that a model on this computer writes for the person. */
export {
  canGenerateText,
  textPreferences,
  useIsTextGenerationDisabled,
  useIsTextGenerationOn,
} from './can-generate-text.ts'
export { followTextTasks } from './follow-text-tasks.ts'
export { ModelLoadingIndicator } from './model-loading-indicator.tsx'
export { ModelSelection } from './model-selection/model-selection.tsx'
export { usePhiStore } from './phi-store.ts'
export {
  ClearAiHistory,
  ClearModelCache,
  TerminateTextGeneration,
  TroubleshootingActions,
} from './troubleshooting/troubleshooting-actions.tsx'
