/**
 * The browser knows no schemes but its own, so pages of a registered scheme are served from a host name
 * that never changes: `norvanta-app://main/x` is `http://main.norvanta-app.localhost/x` there. Such a host
 * is a secure context, and its storage outlasts the run, whatever port serves it.
 */
export class Addresses {
  readonly #schemes = new Set<string>()

  register(scheme: string): void {
    this.#schemes.add(scheme)
  }

  get schemes(): readonly string[] {
    return [...this.#schemes]
  }

  /** Every address of a registered scheme in the text, as the browser knows it. */
  toBrowser(text: string): string {
    let result = text
    for (const scheme of this.#schemes)
      result = result.replaceAll(
        new RegExp(`\\b${scheme}://([a-z0-9.-]*)`, 'gi'),
        (_, host: string) => `http://${host ? `${host.toLowerCase()}.` : ''}${scheme}.localhost`,
      )
    return result
  }

  /** The opposite: every address as the application knows it. */
  fromBrowser(text: string): string {
    let result = text
    for (const scheme of this.#schemes)
      result = result.replaceAll(
        new RegExp(`\\bhttp://(?:([a-z0-9.-]+)\\.)?${scheme}\\.localhost(?![\\w.:-])`, 'gi'),
        (_, host: string | undefined) => `${scheme}://${host ?? ''}`,
      )
    return result
  }
}
