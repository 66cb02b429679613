export { DEFAULT_LOCAL_CLOUD_URL, localClient, localCloudConfig } from './local-cloud.ts'
export {
  type OutsidePage,
  outsidePagePaths,
  outsidePages,
  outsidePageVariable,
} from './outside-pages.ts'
export { searchHosts } from './search-hosts.ts'
export {
  APP_CALLBACK_PATH,
  getAnalyticsApiUrl,
  getAppCallbackRedirectUri,
  getBaseApiUrl,
  type PublicConfig,
  publicConfigOf,
  type ServiceConfig,
} from './service-config.ts'
export { videoHosts, videoPictureHost } from './video-hosts.ts'
