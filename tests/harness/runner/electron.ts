/** What unit tests get for `import … from 'electron'`: played windows, and the real network. */
export * from '../../../main/shell/testing/electron.ts'
/** @public The product imports it under the framework's name. */
export { net } from '../../../platform/electron/system/net.ts'
