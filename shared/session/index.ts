/**
 * What every process knows of a sign-in, and of what windows keep.
 *
 * For others:
 * - `storage-keys.ts`: the names under which windows keep things: two features with the same one would lose
 *   theirs
 */

export { getUserIdFromAccessToken } from './access-token.ts'
export * from './sign-in.ts'
export * from './storage-keys.ts'
