/**
 * What the main process and its workers share. Nothing here knows Electron, but for its network.
 *
 * For others:
 * - `writeFileAtomic`, `JsonFile`, `userBucket`: whatever is kept on disk
 * - `decodeText`: the text of a file, in whichever way it is written
 * - `makeTemporaryFolder`: for files that go again at once
 * - `runTool`: programs of the operating system
 * - `fetchOutside`: whatever lies outside of this computer, through the system's proxy
 * - `arrivesUntouched`: whether nobody on the line can change what comes from an address
 * - `createLogger`, `reportProblem`: log lines with a tag; problems worth a report. Installed builds keep them
 * - `MetricsRecorder`: how well a model did, for people who want that noted
 */

export { endProgramTree } from './end-program-tree.ts'
export * from './files/index.ts'
export { isHealthy, isStillHealthy } from './is-healthy.ts'
export * from './log/index.ts'
export { getMsixUserDataPath, isMsixPackage, type Runtime } from './msix.ts'
export { loadNativeAccessibility } from './native-accessibility.ts'
export * from './network/index.ts'
export { getMacOSMajorVersion, getProcessOS } from './process-os.ts'
export { runTool, type ToolRunner } from './run-tool.ts'
