import type { Session } from 'electron'
import { videoHosts } from '#shared/config'

const domains = Object.values(videoHosts).map((host) => host.replace(/^www\./, ''))

/** The video site plays only for pages that say where they are, and our own page has no web address. */
export const setVideoReferer = ({ webRequest }: Pick<Session, 'webRequest'>, referer: string): void => {
  const filter = { urls: domains.map((domain) => `*://*.${domain}/*`) }
  webRequest.onBeforeSendHeaders(filter, ({ resourceType, requestHeaders }, answer) => {
    const isFrame = resourceType === 'mainFrame' || resourceType === 'subFrame'
    answer({ requestHeaders: isFrame ? { ...requestHeaders, Referer: referer } : requestHeaders })
  })
}
