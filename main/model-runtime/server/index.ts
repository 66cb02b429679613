export type { LlamaCrashInfo, LlamaLaunchConfig, LlamaServerManager } from './records.ts'
