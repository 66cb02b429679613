import { outsidePagePaths, outsidePages } from './outside-pages.ts'
import type { ServiceConfig } from './service-config.ts'

/**
 * How the application signs in to the cloud that runs on this computer. Anybody may know this: it opens
 * nothing but that cloud, and a real one never gets it.
 */
export const localClient = {
  clientId: '5f0c7a52-6d0e-4f43-9a55-1d3f8f6b2c11',
  clientSecret: 'only-for-the-cloud-on-this-computer',
} as const

/** Where that cloud is looked for unless NORVANTA_LOCAL_CLOUD_URL names another address. */
export const DEFAULT_LOCAL_CLOUD_URL = 'http://127.0.0.1:4380'

/** The configuration for the cloud on this computer, which serves everything at one address. */
export const localCloudConfig = (url: string): ServiceConfig => ({
  apiUrl: url,
  analyticsUrl: url,
  hubUrl: `${url}/hub`,
  updateUrl: url,
  downloadUrl: url,
  gamepadDriverDigest: null,
  voiceModelUrl: `${url}/voice-models/en-us.tar.gz`,
  portalUrl: url,
  websiteUrl: url,
  searchUrl: url,
  ...Object.fromEntries(outsidePages.map((page) => [page, url + outsidePagePaths[page]])),
  ...localClient,
  crashReportUrl: null,
  stunServers: [],
})
