import { isWebAddress } from '#shared/lib'

/** Addresses that no web page has: files, the browser's own pages, and links to other programs. */
const otherScheme = /^(?:file:|[a-z][a-z\d+.-]*:\/\/)/i
/** How people ask for the text that a page is made of. */
const sourceOfPage = /^view-source:(.*)$/is
const port = String.raw`(?::\d{1,5})?`
const rest = String.raw`(?:[/?#]\S*)?`
/** A name with an ending of letters, such as "norvanta.example/help". */
const siteName = new RegExp(
  String.raw`^(?:[\p{L}\p{N}_-]+\.)+(?:\p{L}{2,}|xn--[a-z\d-]+)\.?${port}${rest}$`,
  'iu',
)
/** Machines nearby, which rarely have a certificate. */
const nearby = new RegExp(
  String.raw`^(?:localhost${port}|(?:\d{1,3}\.){3}\d{1,3}${port}|\[[\da-f:.]+\]${port}|[a-z\d-]+:\d{2,5})${rest}$`,
  'i',
)

/** The search engine's page of results. */
export const searchAddress = (searchUrl: string, words: string): string =>
  `${searchUrl.replace(/\/$/, '')}/search?q=${encodeURIComponent(words)}`

/**
 * The web address that somebody means who writes this into the address bar: an address, or words to search for.
 * Null when it names what no tab may show, such as a file; that isn't told to the search engine either.
 */
export const resolveNavigationInput = (input: string, searchUrl: string): string | null => {
  const text = input.trim()
  if (isWebAddress(text)) return new URL(text).href
  const [, page] = sourceOfPage.exec(text) ?? []
  if (page !== undefined) return isWebAddress(page) ? `view-source:${new URL(page).href}` : null
  if (text === '' || otherScheme.test(text)) return null
  for (const [pattern, scheme] of [
    [siteName, 'https'],
    [nearby, 'http'],
  ] as const) {
    const address = `${scheme}://${text}`
    if (pattern.test(text) && isWebAddress(address)) return new URL(address).href
  }
  return searchAddress(searchUrl, text)
}
