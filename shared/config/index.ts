export { DEFAULT_LOCAL_CLOUD_URL, localClient, localCloudConfig } from './local-cloud.ts'
export type { PublicConfig, ServiceConfig } from './service-config.ts'
export { videoHosts, videoPictureHost } from './video-hosts.ts'
