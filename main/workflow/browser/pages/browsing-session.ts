import type { DownloadItem, Session, WebContents } from 'electron'

/** Each user has cookies, logins and a cache of their own, which last; so has whoever is there before a sign-in. */
export const partitionOf = (userId: string | null): string =>
  `persist:norvanta-browser${userId ? `-${userId}` : ''}`

const mayHave = (permission: string): boolean => permission === 'fullscreen'

interface Limits {
  /** People are asked where to put a file, and only those can answer who see what they are asked about. */
  readonly isSeen: () => boolean
  /** Somebody has come to this page for a file, though they pressed nothing in it. */
  readonly isWanted: (contents: WebContents) => boolean
}

/**
 * Web pages get a film over the whole screen and nothing else that they ask for: no microphone, no place, no
 * link into another program, and none into Norvanta.
 */
export const limitBrowsing = (session: Session, { isSeen, isWanted }: Limits): void => {
  session.setPermissionRequestHandler((_contents, permission, answer) => answer(mayHave(permission)))
  session.setPermissionCheckHandler((_contents, permission) => mayHave(permission))
  /** People answer one question at a time. */
  let asked: DownloadItem | undefined
  session.on('will-download', (event, item, contents) => {
    const isAsking = asked?.getSavePath() === ''
    if (isAsking || !isSeen() || !(item.hasUserGesture() || isWanted(contents))) {
      event.preventDefault()
      return
    }
    asked = item
    item.once('done', () => {
      if (asked === item) asked = undefined
    })
  })
}
