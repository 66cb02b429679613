import { getDesktopDeepLinkScheme } from '#shared/build'
import type { PublicConfig } from '#shared/config'

/** Marks that the root of a build of the interface sets on its window before anything else runs. */
export interface BuildMarks {
  readonly DESKTOP_ENVIRONMENT?: string
  readonly WEB_ENVIRONMENT?: string
  readonly ADMIN_ENVIRONMENT?: string
}

export type AuthClientType = 'desktop' | 'admin'

/** The administration client ends its session where the desktop, being offline, keeps it. */
export const getAuthClientType = (marks: BuildMarks): AuthClientType =>
  marks.ADMIN_ENVIRONMENT ? 'admin' : 'desktop'

/**
 * Where the cloud's sign-in page sends the person back to, with the code. Which client signs in is part
 * of the build's configuration (`clientId`).
 */
export const getAuthRedirectUri = ({ portalUrl }: PublicConfig, marks: BuildMarks): string => {
  if (marks.ADMIN_ENVIRONMENT) return `${portalUrl}/`
  const isDesktop = marks.DESKTOP_ENVIRONMENT || !marks.WEB_ENVIRONMENT
  return isDesktop ? `${getDesktopDeepLinkScheme()}://authcallback` : `${portalUrl}/authcallback`
}
