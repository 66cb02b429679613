import { createHash } from 'node:crypto'

export const ANONYMOUS_BUCKET = 'anonymous'

/** Name of a user's files and folders. It is a hash, so that nothing on disk names the user. */
export const userBucket = (userId: string | null | undefined): string =>
  userId ? createHash('sha256').update(userId).digest('hex').slice(0, 32) : ANONYMOUS_BUCKET
