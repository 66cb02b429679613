import { randomBytes } from 'node:crypto'
import { getDesktopDeepLinkScheme } from '#shared/build'
import { textsFor } from '../catalogue/index.ts'
import type { Reply, Request } from '../http/index.ts'
import { pageReply } from './page-reply.ts'
import { localeOf, textsOf } from './texts.ts'
import { type Frame, welcomePage } from './view.ts'

/** What somebody finds who looks around at the cloud's address, or for help. */
export const welcome = ({ headers }: Request): Reply => {
  const locale = localeOf(null, headers['accept-language'])
  const frame: Frame = {
    locale,
    texts: textsOf[locale],
    backAddress: `${getDesktopDeepLinkScheme()}://home`,
    nonce: randomBytes(16).toString('base64'),
  }
  // Everybody's first profile knows these.
  const { sayHello, thankYou, newLine, scrollDown, stopAll } = textsFor(locale).actions
  const phrases = [sayHello, thankYou, newLine, scrollDown, stopAll].flatMap(
    ({ commands }) => commands[0] ?? [],
  )
  return pageReply(frame, welcomePage(frame, phrases))
}
