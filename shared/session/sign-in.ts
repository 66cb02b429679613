import { getDesktopDeepLinkScheme } from '#shared/build'
import type { PublicConfig, ServiceConfig } from '#shared/config'

/** Marks that the root of a build of the interface sets on its window before anything else runs. */
export interface BuildMarks {
  readonly DESKTOP_ENVIRONMENT?: string
  readonly WEB_ENVIRONMENT?: string
  readonly ADMIN_ENVIRONMENT?: string
  /** Which of the web's environments a build for the web belongs to. */
  readonly TAVICOR_ENVIRONMENT?: string
}

export type AuthClientType = 'desktop' | 'admin'

/** The administration client ends its session where the desktop, being offline, keeps it. */
export const getAuthClientType = (marks: BuildMarks): AuthClientType =>
  marks.ADMIN_ENVIRONMENT ? 'admin' : 'desktop'

/** The web environment of a build that is neither the desktop application nor for administrators. */
const webEnvironmentOf = ({ DESKTOP_ENVIRONMENT, WEB_ENVIRONMENT, TAVICOR_ENVIRONMENT }: BuildMarks) =>
  WEB_ENVIRONMENT && !DESKTOP_ENVIRONMENT ? (TAVICOR_ENVIRONMENT ?? 'production') : null

/** Who this build signs in as. */
export const getTavicorClientId = (config: PublicConfig, marks: BuildMarks): string => {
  const environment = webEnvironmentOf(marks)
  if (marks.ADMIN_ENVIRONMENT) return config.adminClientId ?? config.clientId
  if (environment === 'dev') return config.webDevClientId ?? config.clientId
  if (environment === 'beta') return config.webBetaClientId ?? config.clientId
  return config.clientId
}

/** Only the main process has it, and only requests for tokens carry it. */
export const getTavicorClientSecret = (config: ServiceConfig, marks: BuildMarks): string => {
  const environment = webEnvironmentOf(marks)
  if (marks.ADMIN_ENVIRONMENT) return config.adminClientSecret ?? config.clientSecret
  if (environment === 'dev' || environment === 'beta') return config.webClientSecret ?? config.clientSecret
  return config.clientSecret
}

export const getAdminAuthRedirectUri = ({ portalUrl }: PublicConfig): string => `${portalUrl}/`

/** Where the cloud's sign-in page sends the person back to, with the code. */
export const getAuthRedirectUri = (config: PublicConfig, marks: BuildMarks): string => {
  if (marks.ADMIN_ENVIRONMENT) return getAdminAuthRedirectUri(config)
  const environment = webEnvironmentOf(marks)
  if (environment === null) return `${getDesktopDeepLinkScheme()}://authcallback`
  const { portalUrl, stagingPortalUrl = portalUrl, developmentPortalUrl = portalUrl } = config
  const portals: Partial<Record<string, string>> = {
    dev: 'http://localhost:3000',
    staging: stagingPortalUrl,
    'staging-local': developmentPortalUrl,
  }
  return `${portals[environment] ?? portalUrl}/authcallback`
}
