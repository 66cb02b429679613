import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto'
import { promisify } from 'node:util'
import { initializeQueue } from '#shared/lib'

export const MIN_PASSWORD_LENGTH = 8
export const MAX_PASSWORD_LENGTH = 500

export interface PasswordHash {
  readonly salt: string
  readonly hash: string
}

const derive = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt)
const KEY_BYTES = 32
/** 32 MB and some 200 ms for each guess. */
const COST: ScryptOptions = { N: 2 ** 15, r: 8, p: 3, maxmem: 64 * 1024 * 1024 }

/** Many at once would take the threads that write what others save. */
const queue = initializeQueue()

/** Keyboards write the same sign in more than one way; the password stays the same. */
const derivedFrom = (password: string, salt: Buffer): Promise<Buffer> =>
  queue.run(() => derive(password.normalize('NFKC'), salt, KEY_BYTES, COST))

export const hashPassword = async (password: string): Promise<PasswordHash> => {
  const salt = randomBytes(16)
  return { salt: salt.toString('base64'), hash: (await derivedFrom(password, salt)).toString('base64') }
}

/** Takes as long without an account as with one, so that nobody learns which accounts there are. */
export const isPassword = async (password: string, stored: PasswordHash | undefined): Promise<boolean> => {
  const salt = stored ? Buffer.from(stored.salt, 'base64') : randomBytes(16)
  const derived = await derivedFrom(password, salt)
  const expected = Buffer.from(stored?.hash ?? '', 'base64')
  return expected.length === derived.length && timingSafeEqual(expected, derived)
}
