import { createCipheriv, createDecipheriv, hkdfSync, randomBytes } from 'node:crypto'
import { readFile, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, JsonFile, type Logger, userBucket } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'
import { initializeQueue } from '#shared/lib'

type UserId = string | null

interface KeyRecord {
  v: 1
  /** True when the system's encryption wraps the key; otherwise `dek` is the key itself. */
  wrapped: boolean
  dek: string
}

/** All texts but the names are Base64. */
interface DataRecord {
  v: 1
  alg: 'aes-256-gcm'
  kdf: 'hkdf-sha256'
  salt: string
  iv: string
  tag: string
  ct: string
}

const ALGORITHM = 'aes-256-gcm'
const KEY_BYTES = 32
const SALT_BYTES = 16
const IV_BYTES = 12
/** Node would accept a tag cut down to four bytes, which can be guessed. */
const TAG_BYTES = 16

const bytesOf = (base64: string) => Buffer.from(base64, 'base64')

/** Makes a call during which the system may ask for the keychain's password, and lets that question be seen. */
export type RunKeychainCall = <Result>(call: () => Result) => Result | Promise<Result>

/**
 * One kind of private data, kept encrypted on disk, each user's in files of their own. A lost or foreign
 * key never stops the owner: what can't be read is set aside and counts as not there.
 */
export class EncryptedUserJsonFile {
  readonly #baseDir: string
  readonly #namespace: string
  readonly #encryption: SystemEncryption
  readonly #runKeychainCall: RunKeychainCall
  readonly #queue = initializeQueue()
  readonly #logger: Logger
  #cachedKey: { userId: UserId; key: Buffer } | null = null

  constructor(
    baseDir: string,
    namespace: string,
    encryption: SystemEncryption,
    runKeychainCall: RunKeychainCall = (call) => call(),
  ) {
    this.#baseDir = baseDir
    this.#namespace = namespace
    this.#encryption = encryption
    this.#runKeychainCall = runKeychainCall
    this.#logger = createLogger(`[EncryptedUserJsonFile:${namespace}]:`)
  }

  /** The stored value; null when there is none or it can't be read. */
  read(userId: UserId): Promise<unknown> {
    return this.#queue.run(async () => {
      const path = this.#pathOf(userId, 'enc')
      const text = await readFile(path, 'utf8').catch((error: NodeJS.ErrnoException) => {
        if (error.code === 'ENOENT') return null
        throw error
      })
      if (text === null) return null
      try {
        const record: DataRecord = JSON.parse(text)
        const key = await this.#existingKey(userId)
        if (!key) throw new Error('Data file present without its key file')
        return this.#decrypt(record, key, userId)
      } catch (error) {
        const asidePath = `${path}.unreadable-${Date.now()}`
        this.#logger.error(`Unreadable data, set aside at ${asidePath}:`, error)
        await rename(path, asidePath).catch(() => {})
        return null
      }
    })
  }

  write(userId: UserId, value: unknown): Promise<void> {
    return this.#queue.run(async () => {
      const key = (await this.#existingKey(userId)) ?? (await this.#createKey(userId))
      await new JsonFile(this.#pathOf(userId, 'enc')).write(this.#encrypt(value, key, userId))
    })
  }

  /** Deletes the user's data together with its key. */
  remove(userId: UserId): Promise<void> {
    return this.#queue.run(async () => {
      if (this.#cachedKey?.userId === userId) this.#cachedKey = null
      await rm(this.#pathOf(userId, 'enc'), { force: true })
      await rm(this.#pathOf(userId, 'key'), { force: true })
    })
  }

  #pathOf(userId: UserId, extension: 'enc' | 'key'): string {
    return join(this.#baseDir, `${userBucket(userId)}.${extension}`)
  }

  async #existingKey(userId: UserId): Promise<Buffer | null> {
    if (this.#cachedKey?.userId === userId) return this.#cachedKey.key
    const record = await new JsonFile(this.#pathOf(userId, 'key')).read()
    return record === undefined ? null : this.#cache(userId, await this.#unwrap(record as KeyRecord))
  }

  async #unwrap({ wrapped, dek }: KeyRecord): Promise<Buffer> {
    if (!wrapped) return bytesOf(dek)
    if (!this.#encryption.isEncryptionAvailable())
      throw new Error('The data key is wrapped, but the OS encryption is unavailable')
    return bytesOf(await this.#runKeychainCall(() => this.#encryption.decryptString(bytesOf(dek))))
  }

  async #createKey(userId: UserId): Promise<Buffer> {
    const key = randomBytes(KEY_BYTES)
    const text = key.toString('base64')
    const wrapped = this.#encryption.isEncryptionAvailable()
    if (!wrapped) this.#logger.warn('OS encryption unavailable — key unwrapped')
    const dek = wrapped
      ? (await this.#runKeychainCall(() => this.#encryption.encryptString(text))).toString('base64')
      : text
    const record: KeyRecord = { v: 1, wrapped, dek }
    await new JsonFile(this.#pathOf(userId, 'key')).write(record)
    return this.#cache(userId, key)
  }

  #cache(userId: UserId, key: Buffer): Buffer {
    this.#cachedKey = { userId, key }
    return key
  }

  /** Bound to the user and the kind of data: a file copied to another place can't be read there. */
  #contentKey(key: Buffer, salt: Buffer, userId: UserId): Uint8Array {
    const info = `norvanta-${this.#namespace}:${userId ?? ANONYMOUS_BUCKET}`
    return new Uint8Array(hkdfSync('sha256', key, salt, info, KEY_BYTES))
  }

  #encrypt(value: unknown, key: Buffer, userId: UserId): DataRecord {
    const salt = randomBytes(SALT_BYTES)
    const iv = randomBytes(IV_BYTES)
    const cipher = createCipheriv(ALGORITHM, this.#contentKey(key, salt, userId), iv)
    const ct = Buffer.concat([cipher.update(JSON.stringify(value ?? null), 'utf8'), cipher.final()])
    return {
      v: 1,
      alg: ALGORITHM,
      kdf: 'hkdf-sha256',
      salt: salt.toString('base64'),
      iv: iv.toString('base64'),
      tag: cipher.getAuthTag().toString('base64'),
      ct: ct.toString('base64'),
    }
  }

  #decrypt({ salt, iv, tag, ct }: DataRecord, key: Buffer, userId: UserId): unknown {
    const decipher = createDecipheriv(ALGORITHM, this.#contentKey(key, bytesOf(salt), userId), bytesOf(iv), {
      authTagLength: TAG_BYTES,
    }).setAuthTag(bytesOf(tag))
    const text = Buffer.concat([decipher.update(bytesOf(ct)), decipher.final()])
    return JSON.parse(text.toString('utf8'))
  }
}
