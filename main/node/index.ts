/** What the main process and its workers share. Nothing here knows Electron. */
export { endProgramTree } from './end-program-tree.ts'
export * from './files/index.ts'
export { isHealthy, isStillHealthy } from './is-healthy.ts'
export * from './log/index.ts'
export { getMsixUserDataPath, isMsixPackage, type Runtime } from './msix.ts'
export { loadNativeAccessibility } from './native-accessibility.ts'
export { getMacOSMajorVersion, getProcessOS } from './process-os.ts'
export { runTool, type ToolRunner } from './run-tool.ts'
