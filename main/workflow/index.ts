/**
 * Runs of the assistant, which carries out what people ask for with their files and programs.
 *
 * For others:
 * - `buildAssistant`: the assistant with its worker and its model, for the application and for tests
 */

export {
  buildAssistant,
  buildImageInputCapability,
  foldersOf,
  RemoteWorkflows,
  registerWorkflowRequests,
  usageOfRun,
  type WorkflowChannel,
  type WorkflowEngine,
} from './channel/index.ts'
export { DocumentProcesses, printPage } from './documents/index.ts'
export { EmailDraftService, startProgram } from './email/index.ts'
export { RunFeedback } from './feedback/index.ts'
export { startSession } from './history/index.ts'
export {
  classifyClipboardContext,
  findProgramInFront,
  HostCalls,
  showFilesystemPermissionHelp,
} from './requests/index.ts'
export type { RunReport, WorkflowEvent } from './run/index.ts'
export { Presses } from './run-windows/index.ts'
export { SharedLlamaServer } from './server/index.ts'
