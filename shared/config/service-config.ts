import type { OutsidePages } from './outside-pages.ts'

/**
 * Where Norvanta's services are and how this build signs in to them. The main process reads it from
 * the environment, then from a file, and otherwise uses the cloud that runs on this computer. It is no
 * part of the user's settings, which a sign-out resets.
 */
export interface ServiceConfig extends OutsidePages {
  /** Base address of the REST API and of the sign-in pages, without a trailing "/". */
  readonly apiUrl: string
  readonly analyticsUrl: string
  /** Address of the real-time hub. */
  readonly hubUrl: string
  /** Host of the update feed, without a trailing "/". */
  readonly updateUrl: string
  /** Host of everything that is downloaded when it is needed, without a trailing "/". */
  readonly downloadUrl: string
  /** The digest (SHA-256) of the gamepad driver's installer; without it nothing is installed. */
  readonly gamepadDriverDigest: string | null
  /** The offline recogniser's English model, for everybody whose language has none of its own. */
  readonly voiceModelUrl: string
  /** The product's web portal, without a trailing "/". */
  readonly portalUrl: string
  /** The portal's trial version, and where its developers try it; only builds for the web return there. */
  readonly stagingPortalUrl?: string
  readonly developmentPortalUrl?: string
  /** The public web site that embedded videos see as their referrer. */
  readonly websiteUrl: string
  /** The search engine of the in-app browser, without a trailing "/"; "/search?q=…" is its page of results. */
  readonly searchUrl: string
  /** Who the desktop application signs in as. */
  readonly clientId: string
  readonly clientSecret: string
  /** Other builds of the interface may sign in as somebody else. */
  readonly webDevClientId?: string
  readonly webBetaClientId?: string
  /** The secret of these two builds. */
  readonly webClientSecret?: string
  readonly adminClientId?: string
  readonly adminClientSecret?: string
  /** Where crashes are reported to; without it they are only logged. */
  readonly crashReportUrl: string | null
  readonly stunServers: readonly string[]
}

/** What windows may know: everything but the secrets. */
export type PublicConfig = Omit<ServiceConfig, 'clientSecret' | 'webClientSecret' | 'adminClientSecret'>

export const publicConfigOf = (config: ServiceConfig): PublicConfig => {
  const { clientSecret, webClientSecret, adminClientSecret, ...rest } = config
  return rest
}

/** Every path of the REST API is appended to it. */
export const getBaseApiUrl = ({ apiUrl }: PublicConfig): string => apiUrl

export const getAnalyticsApiUrl = ({ analyticsUrl }: PublicConfig): string => analyticsUrl

/** The page of the cloud that hands a browser's answer on to the application. */
export const APP_CALLBACK_PATH = '/app/open'

/** Where the sign-in of an MCP server sends the person back to when it can't reach this computer itself. */
export const getAppCallbackRedirectUri = (config: PublicConfig): string =>
  `${getBaseApiUrl(config)}${APP_CALLBACK_PATH}`
