import { randomBytes } from 'node:crypto'
import { getDesktopDeepLinkScheme } from '#shared/build'
import { getShareLink, INVITATION_PATH } from '#shared/cloud'
import { APP_CALLBACK_PATH } from '#shared/config'
import { textsFor } from '../catalogue/index.ts'
import type { Reply, Request } from '../http/index.ts'
import { pageReply } from './page-reply.ts'
import { localeOf, textsOf } from './texts.ts'
import { applicationPage, type Frame, welcomePage } from './view.ts'

const applicationAddress = `${getDesktopDeepLinkScheme()}:/`

/** For a page that somebody opens without a link of the application. */
export const frameFor = ({ headers }: Request): Frame => {
  const locale = localeOf(null, headers['accept-language'])
  return {
    locale,
    texts: textsOf[locale],
    backAddress: `${applicationAddress}/home`,
    nonce: randomBytes(16).toString('base64'),
  }
}

/** Somebody opened a link to app controls. Looking at this page doesn't use it up. */
export const shared = (request: Request, shareCode: string): Reply => {
  const frame = frameFor(request)
  return pageReply(frame, applicationPage(frame, 'shared', getShareLink(applicationAddress, shareCode)))
}

/** Somebody opened the link of an invitation. Only joining uses it up, which the application does. */
export const invited = (request: Request): Reply => {
  const frame = frameFor(request)
  const query = new URLSearchParams({ code: request.query.get('code') ?? '' })
  const address = `${applicationAddress}${INVITATION_PATH}?${query}`
  return pageReply(frame, applicationPage(frame, 'invited', address))
}

/** What somebody finds who looks around at the cloud's address, or for help. */
export const welcome = (request: Request): Reply => {
  const frame = frameFor(request)
  // Everybody's first profile knows these.
  const { sayHello, thankYou, newLine, scrollDown, stopAll } = textsFor(frame.locale).actions
  const phrases = [sayHello, thankYou, newLine, scrollDown, stopAll].flatMap(
    ({ commands }) => commands[0] ?? [],
  )
  return pageReply(frame, welcomePage(frame, phrases))
}

/** Somebody has signed in to a service of others, and its answer belongs to the application. */
export const handOn = (request: Request): Reply => {
  const frame = frameFor(request)
  const address = `${applicationAddress}${APP_CALLBACK_PATH}?${request.query}`
  const reply = pageReply(frame, applicationPage(frame, 'handedOn', address))
  return { ...reply, headers: { ...reply.headers, Refresh: `0; url=${address}` } }
}
