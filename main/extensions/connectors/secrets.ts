import { readdir, rm, rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger, type UserId, userBucket } from '#main/node'
import {
  type KeyParts,
  LockedKeychainError,
  openDataFile,
  readIfThere,
  setAside,
  UserKeys,
  writeDataFile,
} from '#main/shell/encrypted-file'
import type { McpSecretKind } from '#shared/extensions'
import { isRecord } from '#shared/lib'
import { ownFile } from './own-file.ts'

/** Secrets of one server: `secretKey` names the entries. */
export type SecretEntries = Readonly<Record<string, string>>

const FORMAT = 2
const logger = createLogger('[McpService]:')

export const secretKey = (kind: McpSecretKind, name = ''): string =>
  kind === 'header' || kind === 'env' ? `${kind}:${name}` : kind

/** The names behind a kind's prefix, in the order in which they were set; undefined when there are none. */
export const secretNames = (
  entries: SecretEntries,
  kind: 'header' | 'env',
): readonly string[] | undefined => {
  const prefix = secretKey(kind)
  const names = Object.keys(entries).filter((entry) => entry.startsWith(prefix))
  return names.length > 0 ? names.map((entry) => entry.slice(prefix.length)) : undefined
}

/** Secrets as the first versions stored them, as a whole under the system's encryption. They are only read. */
interface EarlierForm {
  readonly data: string
  readonly wrapped?: boolean
}

const earlierForm = (file: Buffer): EarlierForm | null => {
  try {
    const record: unknown = JSON.parse(file.toString())
    return isRecord(record) && record.v !== FORMAT && typeof record.data === 'string'
      ? (record as unknown as EarlierForm)
      : null
  } catch {
    return null
  }
}

/** The secrets of people's servers: a file for each server, which opens only for its user. */
export class ConnectorSecrets {
  readonly #baseDir: string
  readonly #keys: UserKeys

  constructor(parts: Omit<KeyParts, 'namespace'>) {
    this.#baseDir = parts.baseDir
    this.#keys = new UserKeys({ ...parts, namespace: 'mcp' }, logger)
  }

  /** Reads the secrets of one server. Those that can't be read count as none, and their file stays. */
  async read(userId: UserId, id: string): Promise<SecretEntries> {
    try {
      return await this.#open(userId, id)
    } catch (error) {
      logger.warn(`Failed to read secrets for "${id}":`, error)
      return {}
    }
  }

  /** Whether secrets of a server are stored, readable or not. */
  async has(userId: UserId, id: string): Promise<boolean> {
    return (await readIfThere(this.#pathOf(userId, id))) !== null
  }

  /** Reads those of several servers. Fails while the key can't be had: nobody could tell then what is secret. */
  async readAll(userId: UserId, ids: readonly string[]): Promise<readonly SecretEntries[]> {
    await this.#keys.find(userId)
    return Promise.all(ids.map((id) => this.read(userId, id)))
  }

  /** Changes the secrets of a server. What can't be read is set aside, never written over. */
  async change(
    userId: UserId,
    id: string,
    change: (entries: SecretEntries) => SecretEntries,
  ): Promise<SecretEntries> {
    const path = this.#pathOf(userId, id)
    // While the system doesn't hand out the key, nothing can be read, and nothing is damaged either.
    const key = await this.#keys.findOrCreate(userId)
    const stored = await this.#open(userId, id).catch(async (error) => {
      if (error instanceof LockedKeychainError) throw error
      await setAside(path, error, logger)
      return {}
    })
    const entries = change(stored)
    if (Object.keys(entries).length === 0) await rm(path, { force: true })
    else await writeDataFile(path, FORMAT, entries, (salt) => this.#keys.contentKey(key, salt, userId))
    return entries
  }

  remove(userId: UserId, id: string): Promise<void> {
    return rm(this.#pathOf(userId, id), { force: true })
  }

  /** Fails when they can't be read. */
  async copy(from: UserId, to: UserId, id: string): Promise<void> {
    const entries = await this.#open(from, id)
    if (Object.keys(entries).length > 0) await this.change(to, id, () => entries)
  }

  /** Removes the key of a user who has no secrets left. */
  async tidy(userId: UserId): Promise<void> {
    const folder = this.#folderOf(userId)
    if ((await readdir(folder).catch(() => [])).length > 0) return
    await rmdir(folder).catch(() => {})
    await this.#keys.remove(userId)
  }

  async #open(userId: UserId, id: string): Promise<SecretEntries> {
    const file = await readIfThere(this.#pathOf(userId, id))
    if (!file) return {}
    const earlier = earlierForm(file)
    if (earlier) return this.#openEarlier(earlier)
    const key = await this.#keys.find(userId)
    if (!key) throw new Error('no secrets key in this library')
    const entries = await openDataFile(file, (salt) => this.#keys.contentKey(key, salt, userId))
    return isRecord(entries) ? (entries as SecretEntries) : {}
  }

  async #openEarlier({ data, wrapped }: EarlierForm): Promise<SecretEntries> {
    const text = wrapped ? await this.#keys.unwrapText(data) : Buffer.from(data, 'base64').toString()
    const entries: unknown = JSON.parse(text)
    return isRecord(entries) ? (entries as SecretEntries) : {}
  }

  #folderOf(userId: UserId): string {
    return join(this.#baseDir, userBucket(userId), 'secrets')
  }

  #pathOf(userId: UserId, id: string): string {
    return ownFile(this.#folderOf(userId), id)
  }
}
