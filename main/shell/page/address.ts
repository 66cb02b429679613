import { isWebAddress } from '#shared/lib'

/**
 * The scheme of the interface's own page. It is none of the deep-link schemes, or a sign-in that comes
 * back over one of those would load as a page.
 */
export const PAGE_SCHEME = 'norvanta-app'

/** The one page of the interface; its routes stand behind "#". A fixed origin keeps local storage. */
export const ENTRY_URL = `${PAGE_SCHEME}://app/`

/** True for Norvanta's own page, whatever its route: the only one that is served and listened to. */
export const isOwnPage = (url: string): boolean => url.startsWith(ENTRY_URL)

/** True for a page of the web that takes the place of ours for a while, such as the sign-in. */
export const isExternalUrl = (url: string): boolean => isWebAddress(url) && !isOwnPage(url)
