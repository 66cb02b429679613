export type { DownloadConditions } from './conditions.ts'
export { Downloads, forPages } from './downloads.ts'
export { addRuntimeFiles } from './routes.ts'
