/** The acts of commands on this computer, and how windows ask for them. */
export type { CaptureMode, MouseButton, Outputs } from './outputs.ts'
export type { CapturedText, CopiedText, KeptText, KeyboardWorkerStatus, OutputRequest } from './requests.ts'
