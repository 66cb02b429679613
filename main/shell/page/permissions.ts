import type { Session } from 'electron'
import { getDesktopDeepLinkSchemes } from '#shared/build'
import { isOwnPage } from './address.ts'

const ownSchemes = getDesktopDeepLinkSchemes().map((scheme) => `${scheme}:`)
/** Links that our own page may hand to other programs. */
const passedOn = ['mailto:', 'tel:']

const schemeOf = (address: string | undefined): string =>
  address !== undefined && URL.canParse(address) ? new URL(address).protocol : ''

/**
 * Our own page gets what it asks for, such as the microphone. An outside page in one of our windows gets
 * nothing but a film over the whole screen.
 */
export const mayHave = (
  permission: string,
  page: string,
  externalUrl: string | undefined = undefined,
): boolean => {
  if (permission === 'openExternal') return isOwnPage(page) && passedOn.includes(schemeOf(externalUrl))
  return isOwnPage(page) || permission === 'fullscreen'
}

/**
 * Links to the application, such as the end of a sign-in, come back to it directly: systems know whom they belong
 * to only once it is installed.
 */
export const limitPermissions = (
  session: Pick<Session, 'setPermissionRequestHandler' | 'setPermissionCheckHandler'>,
  receiveLink: (link: string) => void,
): void => {
  session.setPermissionRequestHandler((_contents, permission, answer, details) => {
    const externalUrl = 'externalURL' in details ? details.externalURL : undefined
    answer(mayHave(permission, details.requestingUrl, externalUrl))
    if (externalUrl !== undefined && ownSchemes.includes(schemeOf(externalUrl))) receiveLink(externalUrl)
  })
  session.setPermissionCheckHandler((_contents, permission, origin) => mayHave(permission, `${origin}/`))
}
