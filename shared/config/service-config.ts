/**
 * Where Norvanta's services are and how this build signs in to them. The main process reads it from
 * the environment, then from a file, and otherwise uses the cloud that runs on this computer. It is no
 * part of the user's settings, which a sign-out resets.
 */
export interface ServiceConfig {
  /** Base address of the REST API and of the sign-in pages, without a trailing "/". */
  readonly apiUrl: string
  readonly analyticsUrl: string
  /** Address of the real-time hub. */
  readonly hubUrl: string
  /** Host of the update feed, without a trailing "/". */
  readonly updateUrl: string
  /** Host of everything that is downloaded when it is needed, without a trailing "/". */
  readonly downloadUrl: string
  /** What the gamepad driver's installer must be, as SHA-256; without it nothing is installed. */
  readonly gamepadDriverDigest: string | null
  /** The offline recogniser's English model, for everybody whose language has none of its own. */
  readonly voiceModelUrl: string
  /** The product's web portal, without a trailing "/". */
  readonly portalUrl: string
  /** The public web site that embedded videos see as their referrer. */
  readonly websiteUrl: string
  readonly clientId: string
  readonly clientSecret: string
  /** Where crashes are reported to; without it they are only logged. */
  readonly crashReportUrl: string | null
  readonly stunServers: readonly string[]
}

/** What windows may know: everything but the secret. */
export type PublicConfig = Omit<ServiceConfig, 'clientSecret'>
