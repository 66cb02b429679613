import type { Session } from 'electron'

/** Each user has cookies, logins and a cache of their own, which last; so has whoever is there before a sign-in. */
export const partitionOf = (userId: string | null): string =>
  `persist:norvanta-browser${userId ? `-${userId}` : ''}`

const mayHave = (permission: string): boolean => permission === 'fullscreen'

/**
 * Web pages get a film over the whole screen and nothing else that they ask for: no microphone, no place, no
 * link into another program, and none into Norvanta.
 */
export const limitBrowsing = (session: Session, isSeen: () => boolean): void => {
  session.setPermissionRequestHandler((_contents, permission, answer) => answer(mayHave(permission)))
  session.setPermissionCheckHandler((_contents, permission) => mayHave(permission))
  session.on('will-download', (event) => {
    // People are asked where to put a file, and only those can answer who see what they are asked about.
    if (!isSeen()) event.preventDefault()
  })
}
