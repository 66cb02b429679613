/** What the steps of a run tell: what it made, where it looked, and how it went on an earlier day. */
export { extractResultUrls, splitUrls, urlLabel } from './addresses.ts'
export { getStepPages, stepUsedBrowser } from './browser-use.ts'
export { contentRefLabel } from './content-refs.ts'
export { fenceJsonBlocks } from './json-texts.ts'
export { engineLoadNoticeLines, workflowBlockMessage } from './notices.ts'
export type { PanelHistoryTurn, ShownStep } from './records.ts'
export { restorePanelHistoryTurns, restoreStepsForDisplay, splitStoredGoalForDisplay } from './restore.ts'
export { getWorkflowResultData, hasWorkflowResultData, type WorkflowResultData } from './result-data.ts'
export {
  getVisibleStepArgEntries,
  getWorkflowStepDisplayContent,
  stepSubtitle,
} from './step-texts.ts'
export { type FileTarget, type FolderTarget, getStepFileTarget, getStepFolderTarget } from './targets.ts'
