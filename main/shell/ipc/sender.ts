import type { WebFrameMain } from 'electron'
import { createLogger } from '#main/node'
import { isOwnPage } from '#main/shell/page'

const logger = createLogger('[IPC]:')

const showsOwnPage = (frame: WebFrameMain | null): boolean => {
  try {
    return frame !== null && frame.parent === null && isOwnPage(frame.url)
  } catch {
    // The frame went away while its message was on the road.
    return false
  }
}

/**
 * The one door between pages and the main process. A window also shows pages that aren't ours, such as
 * the sign-in, and those are never served, nor are frames inside our own page. Code of the main process
 * doesn't pass here: it calls the service itself.
 */
export const mayEnter = (frame: WebFrameMain | null, channel: string): boolean => {
  const allowed = showsOwnPage(frame)
  if (!allowed) logger.warn(`Refused "${channel}": its sender doesn't show Norvanta's own page`)
  return allowed
}
