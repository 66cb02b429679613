import { createHash } from 'node:crypto'

/** A user's id, or null while nobody is signed in. */
export type UserId = string | null

export const ANONYMOUS_BUCKET = 'anonymous'

/** Name of a user's files and folders. It is a hash, so that nothing on disk names the user. */
export const userBucket = (userId: UserId | undefined): string =>
  userId ? createHash('sha256').update(userId).digest('hex').slice(0, 32) : ANONYMOUS_BUCKET
