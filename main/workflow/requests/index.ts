/** What the assistant has this process do for it. */
export { classifyClipboardContext } from './clipboard-context.ts'
export { showFilesystemPermissionHelp } from './explain-file-access.ts'
export { type DesktopCall, HostCalls } from './host-calls.ts'
export { findProgramInFront } from './program-in-front.ts'
export { resolveUserPath } from './user-path.ts'
