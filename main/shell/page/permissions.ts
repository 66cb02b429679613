import type { Session } from 'electron'
import { getDesktopDeepLinkSchemes } from '#shared/build'
import { isOwnPage } from './address.ts'

const ownSchemes = getDesktopDeepLinkSchemes().map((scheme) => `${scheme}:`)
/** Links that our own page may hand to other programs. */
const passedOn = ['mailto:', 'tel:', ...ownSchemes]

/**
 * Our own page gets what it asks for, such as the microphone. An outside page in one of our windows gets
 * nothing but a film over the whole screen, and the way back into the application at the end of a sign-in.
 */
export const mayHave = (
  permission: string,
  page: string,
  externalUrl: string | undefined = undefined,
): boolean => {
  if (permission === 'openExternal') {
    const scheme = externalUrl && URL.canParse(externalUrl) ? new URL(externalUrl).protocol : ''
    return (isOwnPage(page) ? passedOn : ownSchemes).includes(scheme)
  }
  return isOwnPage(page) || permission === 'fullscreen'
}

export const limitPermissions = (
  session: Pick<Session, 'setPermissionRequestHandler' | 'setPermissionCheckHandler'>,
): void => {
  session.setPermissionRequestHandler((_contents, permission, answer, details) => {
    answer(
      mayHave(permission, details.requestingUrl, 'externalURL' in details ? details.externalURL : undefined),
    )
  })
  session.setPermissionCheckHandler((_contents, permission, origin) => mayHave(permission, `${origin}/`))
}
