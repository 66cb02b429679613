import { hkdfSync, randomBytes } from 'node:crypto'
import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { compact, uniqBy } from 'es-toolkit'
import { ANONYMOUS_BUCKET, JsonFile, type Logger, type UserId, userBucket } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'

interface KeyRecord {
  v: 1
  /** True when the system's encryption wraps the key; otherwise `dek` is the key itself. */
  wrapped: boolean
  dek: string
  /** The person knows why the system asks for its keychain. */
  keychainAccessExplained?: true
}

/** Makes a call during which the system may ask for the keychain's password, and lets that question be seen. */
export type RunKeychainCall = <Result>(call: () => Result) => Result | Promise<Result>

export interface KeyParts {
  readonly baseDir: string
  /** The kind of data. */
  readonly namespace: string
  readonly encryption: SystemEncryption
  readonly runKeychainCall?: RunKeychainCall
  /** Tells the person why the system is about to ask for its keychain, once for each key. */
  readonly explainKeychain?: () => Promise<unknown>
}

/** The system doesn't hand out what it keeps. Nothing is damaged, and it may do so later. */
export class LockedKeychainError extends Error {}

const KEY_BYTES = 32

const bytesOf = (base64: string) => Buffer.from(base64, 'base64')

const isKeyRecord = (record: unknown): record is KeyRecord =>
  typeof (record as KeyRecord | null | undefined)?.dek === 'string'

/**
 * The keys of one kind of private data, one for each user, wrapped by the system. Whatever a key opens is lost with
 * it, so each is kept twice, and a damaged copy is mended by the other.
 */
export class UserKeys {
  readonly #parts: KeyParts
  readonly #logger: Logger
  #cached: { userId: UserId; key: Buffer } | null = null

  constructor(parts: KeyParts, logger: Logger) {
    this.#parts = parts
    this.#logger = logger
  }

  /** The user's key; null when there is none. Fails when it can't be had now, which may pass. */
  async find(userId: UserId): Promise<Buffer | null> {
    if (this.#cached?.userId === userId) return this.#cached.key
    const reads = await Promise.allSettled(this.#filesOf(userId).map((file) => this.#read(file)))
    const copies = reads.map((read) => (read.status === 'fulfilled' ? read.value : null))
    const failures: unknown[] = reads.flatMap((read) => (read.status === 'rejected' ? [read.reason] : []))
    // The system may ask the person for each.
    for (const record of uniqBy(compact(copies), ({ dek }) => dek))
      try {
        const isExplained = await this.#explain(record)
        const key = await this.#unwrap(record)
        if (isExplained || copies.some((copy) => copy?.dek !== record.dek))
          await this.#store(
            userId,
            isExplained ? { ...record, keychainAccessExplained: true } : record,
          ).catch((error) => this.#logger.warn('Only one copy of the key is whole:', error))
        return this.#cache(userId, key)
      } catch (error) {
        failures.push(error)
      }
    if (failures.length > 0) throw failures[0]
    return null
  }

  async findOrCreate(userId: UserId): Promise<Buffer> {
    return (await this.find(userId)) ?? this.#create(userId)
  }

  /** Bound to the user and the kind of data: a file copied to another place can't be read there. */
  contentKey(key: Buffer, salt: Buffer, userId: UserId): Uint8Array {
    const info = `norvanta-${this.#parts.namespace}:${userId ?? ANONYMOUS_BUCKET}`
    return new Uint8Array(hkdfSync('sha256', key, salt, info, KEY_BYTES))
  }

  async remove(userId: UserId): Promise<void> {
    if (this.#cached?.userId === userId) this.forget()
    for (const { path } of this.#filesOf(userId)) await rm(path, { force: true })
  }

  /** Keeps none in memory; the next one who needs it has the system unwrap it again. */
  forget(): void {
    this.#cached = null
  }

  #filesOf(userId: UserId): readonly JsonFile[] {
    const path = join(this.#parts.baseDir, `${userBucket(userId)}.key`)
    return [new JsonFile(path), new JsonFile(`${path}.copy`)]
  }

  /** Null stands also for a file that is damaged beyond repair. */
  async #read(file: JsonFile): Promise<KeyRecord | null> {
    const record = await file.read().catch((error: unknown) => {
      if (error instanceof SyntaxError) return null
      throw error
    })
    if (isKeyRecord(record)) return record
    if (record !== undefined) this.#logger.warn('Damaged key file:', file.path)
    return null
  }

  async #store(userId: UserId, record: KeyRecord): Promise<void> {
    for (const file of this.#filesOf(userId)) await file.write(record)
  }

  /** Whether the person was told just now. */
  async #explain({ wrapped, keychainAccessExplained }: Omit<KeyRecord, 'dek'>): Promise<boolean> {
    const { explainKeychain, encryption } = this.#parts
    if (!explainKeychain || !wrapped || keychainAccessExplained) return false
    if (!encryption.isEncryptionAvailable()) return false
    await explainKeychain()
    return true
  }

  /** Decrypts a text that the system itself encrypted. Fails while it can't, which may pass. */
  async unwrapText(base64: string): Promise<string> {
    const { encryption } = this.#parts
    if (!encryption.isEncryptionAvailable())
      throw new LockedKeychainError('This is wrapped, but the OS encryption is unavailable')
    return this.#callKeychain(() => encryption.decryptString(bytesOf(base64)))
  }

  async #unwrap({ wrapped, dek }: KeyRecord): Promise<Buffer> {
    const text = wrapped ? await this.unwrapText(dek) : dek
    const key = bytesOf(text)
    if (key.length !== KEY_BYTES) throw new Error('The data key is damaged')
    return key
  }

  async #create(userId: UserId): Promise<Buffer> {
    const { encryption } = this.#parts
    const key = randomBytes(KEY_BYTES)
    const text = key.toString('base64')
    const wrapped = encryption.isEncryptionAvailable()
    if (!wrapped) this.#logger.warn('OS encryption unavailable — key unwrapped')
    const isExplained = await this.#explain({ v: 1, wrapped })
    const dek = wrapped
      ? (await this.#callKeychain(() => encryption.encryptString(text))).toString('base64')
      : text
    await this.#store(userId, { v: 1, wrapped, dek, ...(isExplained && { keychainAccessExplained: true }) })
    return this.#cache(userId, key)
  }

  async #callKeychain<Result>(call: () => Result): Promise<Result> {
    const { runKeychainCall } = this.#parts
    return runKeychainCall ? runKeychainCall(call) : call()
  }

  #cache(userId: UserId, key: Buffer): Buffer {
    this.#cached = { userId, key }
    return key
  }
}
