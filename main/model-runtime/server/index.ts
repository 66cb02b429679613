/**
 * The one model server of this computer, from its start to its end.
 *
 * For others:
 * - `IdleModel`: when the model's memory is given back
 */

export { IdleModel, type ModelUser } from './idle-model.ts'
export { UnsupportedOSVersionError } from './launch.ts'
export { LlamaServerManager } from './llama-server-manager.ts'
export type { LlamaCrashInfo, LlamaLaunchConfig, LlamaModalities } from './records.ts'
