import { hkdfSync, randomBytes } from 'node:crypto'
import { readFile, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, JsonFile, type Logger, userBucket } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'
import { initializeQueue } from '#shared/lib'
import { openDataFile, writeDataFile } from './data-file.ts'

type UserId = string | null

interface KeyRecord {
  v: 1
  /** True when the system's encryption wraps the key; otherwise `dek` is the key itself. */
  wrapped: boolean
  dek: string
  /** The person knows why the system asks for its keychain. */
  keychainAccessExplained?: true
}

const KEY_BYTES = 32

const bytesOf = (base64: string) => Buffer.from(base64, 'base64')

/** Makes a call during which the system may ask for the keychain's password, and lets that question be seen. */
export type RunKeychainCall = <Result>(call: () => Result) => Result | Promise<Result>

interface Options {
  /** Of the owner's format. It is written, and never read. */
  readonly version?: number
  /** Tells the person why the system is about to ask for its keychain, once for each key file. */
  readonly explainKeychain?: () => Promise<unknown>
}

/**
 * One kind of private data, kept encrypted on disk, each user's in files of their own. A lost or foreign
 * key never stops the owner: what can't be read is set aside and counts as not there. Large data is read and
 * written in pieces, so that it holds up nothing else.
 */
export class EncryptedUserJsonFile {
  readonly #baseDir: string
  readonly #namespace: string
  readonly #encryption: SystemEncryption
  readonly #runKeychainCall: RunKeychainCall
  readonly #options: Options
  readonly #queue = initializeQueue()
  readonly #logger: Logger
  #cachedKey: { userId: UserId; key: Buffer } | null = null

  constructor(
    baseDir: string,
    namespace: string,
    encryption: SystemEncryption,
    runKeychainCall: RunKeychainCall = (call) => call(),
    options: Options = {},
  ) {
    this.#baseDir = baseDir
    this.#namespace = namespace
    this.#encryption = encryption
    this.#runKeychainCall = runKeychainCall
    this.#options = options
    this.#logger = createLogger(`[EncryptedUserJsonFile:${namespace}]:`)
  }

  /** The stored value; null when there is none or it can't be read. */
  read(userId: UserId): Promise<unknown> {
    return this.#queue.run(async () => {
      const file = await this.#readFile(userId)
      if (!file) return null
      try {
        return await this.#open(file, userId)
      } catch (error) {
        const path = this.#pathOf(userId, 'enc')
        const asidePath = `${path}.unreadable-${Date.now()}`
        this.#logger.error(`Unreadable data, set aside at ${asidePath}:`, error)
        await rename(path, asidePath).catch(() => {})
        return null
      }
    })
  }

  /** As `read`, but fails when the value can't be read, and leaves it where it is. */
  tryRead(userId: UserId): Promise<unknown> {
    return this.#queue.run(async () => {
      const file = await this.#readFile(userId)
      return file && this.#open(file, userId)
    })
  }

  /** The value must not change until it is written. */
  write(userId: UserId, value: unknown): Promise<void> {
    return this.#queue.run(async () => {
      const key = (await this.#existingKey(userId)) ?? (await this.#createKey(userId))
      const { version = 1 } = this.#options
      await writeDataFile(this.#pathOf(userId, 'enc'), version, value, (salt) =>
        this.#contentKey(key, salt, userId),
      )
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

  /** Keeps no key in memory; whoever reads or writes next has the system unwrap it again. */
  forgetKey(): Promise<void> {
    return this.#queue.run(async () => {
      this.#cachedKey = null
    })
  }

  #pathOf(userId: UserId, extension: 'enc' | 'key'): string {
    return join(this.#baseDir, `${userBucket(userId)}.${extension}`)
  }

  #readFile(userId: UserId): Promise<Buffer | null> {
    return readFile(this.#pathOf(userId, 'enc')).catch((error: NodeJS.ErrnoException) => {
      if (error.code === 'ENOENT') return null
      throw error
    })
  }

  async #open(file: Buffer, userId: UserId): Promise<unknown> {
    const key = await this.#existingKey(userId)
    if (!key) throw new Error('Data file present without its key file')
    return openDataFile(file, (salt) => this.#contentKey(key, salt, userId))
  }

  async #existingKey(userId: UserId): Promise<Buffer | null> {
    if (this.#cachedKey?.userId === userId) return this.#cachedKey.key
    const file = new JsonFile(this.#pathOf(userId, 'key'))
    const record = (await file.read()) as KeyRecord | undefined
    if (record === undefined) return null
    const isExplained = await this.#explain(record)
    const key = await this.#unwrap(record)
    if (isExplained)
      await file
        .write({ ...record, keychainAccessExplained: true })
        .catch((error) => this.#logger.warn('The keychain will be explained once more:', error))
    return this.#cache(userId, key)
  }

  /** Whether the person was told just now. */
  async #explain({ wrapped, keychainAccessExplained }: Omit<KeyRecord, 'dek'>): Promise<boolean> {
    const { explainKeychain } = this.#options
    if (!explainKeychain || !wrapped || keychainAccessExplained) return false
    if (!this.#encryption.isEncryptionAvailable()) return false
    await explainKeychain()
    return true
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
    const isExplained = await this.#explain({ v: 1, wrapped })
    const dek = wrapped
      ? (await this.#runKeychainCall(() => this.#encryption.encryptString(text))).toString('base64')
      : text
    const record: KeyRecord = { v: 1, wrapped, dek, ...(isExplained && { keychainAccessExplained: true }) }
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
}
