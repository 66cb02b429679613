export type { DownloadConditions } from './conditions.ts'
export { Downloads } from './downloads.ts'
export { addRuntimeFiles } from './routes.ts'
