import { searchHosts } from '#shared/config'
import { isWebAddress } from '#shared/lib'
import { searchAddress } from '../input/navigation-input.ts'

const isOn = (hostname: string, domains: readonly string[]): boolean =>
  domains.some((domain) => hostname === domain || hostname.endsWith(`.${domain}`))

/** Which addresses are the search engine's own, and which one a link in its results leads to. */
export class SearchEngine {
  readonly #address: URL

  constructor(searchUrl: string) {
    this.#address = new URL(searchUrl)
  }

  resultsPageFor(query: string): string {
    return searchAddress(this.#address.href, query)
  }

  isOwnPage(address: string): boolean {
    if (!isWebAddress(address)) return false
    const { host, hostname } = new URL(address)
    return (
      host === this.#address.host ||
      searchHosts.results.test(hostname) ||
      isOn(hostname, [...searchHosts.consent, ...searchHosts.signIn])
    )
  }

  /** It wants something of the person before it shows any results. */
  isInterstitial(address: string): boolean {
    const hostname = isWebAddress(address) ? new URL(address).hostname : ''
    return isOn(hostname, searchHosts.consent) || /\/sorry\/|\/httpservice\/retry/.test(address)
  }

  /** The page that a link in the results stands for; null for one that is no result. */
  resultOf(link: string): string | null {
    if (!isWebAddress(link)) return null
    const { hostname, pathname, searchParams } = new URL(link)
    if (isOn(hostname, searchHosts.others)) return null
    if (!this.isOwnPage(link)) return link
    if (pathname === '/goto') return link
    const target = pathname === '/url' ? searchParams.get('q') || searchParams.get('url') : null
    return target && isWebAddress(target) ? target : null
  }

  /** So many different results, in the order of their links. */
  resultsOf(links: readonly string[], most: number): string[] {
    const results = links.map((link) => this.resultOf(link)).filter((result) => result !== null)
    return [...new Set(results)].slice(0, most)
  }
}
