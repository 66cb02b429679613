import { createHash } from 'node:crypto'
import { readdir, readFile, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { chunk } from 'es-toolkit'
import { createLogger, type Logger, removeFile, type UserId, userBucket } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { openDataFile, readIfThere, writeDataFile } from './data-file.ts'
import { EncryptedUserJsonFile } from './encrypted-user-json-file.ts'
import { type KeyParts, UserKeys } from './user-keys.ts'

interface UserRecord {
  readonly id: string
}

const FORMAT = 3
const EXTENSION = '.enc'
/** How many files are at work at once. */
const FILES_AT_ONCE = 16

const isRecord = (value: unknown): value is UserRecord =>
  typeof (value as UserRecord | null | undefined)?.id === 'string'

const fileNameOf = (id: string) => `${createHash('sha256').update(id).digest('hex').slice(0, 32)}${EXTENSION}`

const namesIn = (folder: string): Promise<readonly string[]> =>
  readdir(folder).catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return []
    throw error
  })

/** Also after a failure nothing is at work any more when it settles. */
const inTurns = async <Item, Result>(items: readonly Item[], work: (item: Item) => Promise<Result>) => {
  const results: Result[] = []
  for (const some of chunk(items, FILES_AT_ONCE)) {
    const working = some.map(work)
    await Promise.allSettled(working)
    results.push(...(await Promise.all(working)))
  }
  return results
}

/**
 * Private records of one kind, each user's encrypted in a folder of their own and each record in a file of its own:
 * damage costs no other record, and a change or a deletion touches nothing else.
 */
export class EncryptedUserRecords {
  readonly #baseDir: string
  readonly #keys: UserKeys
  /** Former versions kept all records of a user in one file. */
  readonly #formerFile: EncryptedUserJsonFile
  readonly #queue = initializeQueue()
  readonly #logger: Logger

  constructor(parts: KeyParts) {
    this.#baseDir = parts.baseDir
    this.#logger = createLogger(`[EncryptedUserRecords:${parts.namespace}]:`)
    this.#keys = new UserKeys(parts, this.#logger)
    this.#formerFile = new EncryptedUserJsonFile(parts, this.#keys)
  }

  /**
   * All records that can be read, in no order. Damaged ones stay where they are. Fails while the key can't be had,
   * which may pass.
   */
  read(userId: UserId): Promise<readonly UserRecord[]> {
    return this.#queue.run(async () => {
      const unmoved = await this.#splitFormerFile(userId)
      const names = await this.#list(userId)
      if (names.length === 0) return unmoved
      const key = await this.#keys.find(userId)
      const failures: unknown[] = []
      const records = await inTurns(names, async (name) => {
        try {
          if (!key) throw new Error('There is data without its key')
          return await this.#open(await readFile(join(this.#folderOf(userId), name)), userId, key)
        } catch (error) {
          failures.push(error)
          return null
        }
      })
      if (failures.length > 0) this.#logger.error(`${failures.length} damaged record(s):`, failures[0])
      return [...records.filter(isRecord), ...unmoved]
    })
  }

  /** The record must not change until it is written. */
  write(userId: UserId, record: UserRecord): Promise<void> {
    return this.#queue.run(async () => this.#write(userId, record, await this.#keys.findOrCreate(userId)))
  }

  /** Needs no room on the disk. */
  remove(userId: UserId, ids: readonly string[]): Promise<void> {
    return this.#queue.run(async () => {
      await this.#splitFormerFile(userId)
      if (await readIfThere(this.#formerPathOf(userId)))
        throw new Error('The file of a former version can’t be replaced, and may still have them')
      for (const id of ids) await removeFile(join(this.#folderOf(userId), fileNameOf(id)))
    })
  }

  /** Deletes everything of the user, also what could no longer be read. */
  clear(userId: UserId): Promise<void> {
    return this.#queue.run(async () => {
      const bucket = userBucket(userId)
      for (const name of await namesIn(this.#baseDir))
        if (name === bucket || name.startsWith(bucket + EXTENSION))
          await rm(join(this.#baseDir, name), { recursive: true, force: true })
      // A person's own key is kept: macOS would ask them about the next one.
      if (userId === null) await this.#keys.remove(null)
    })
  }

  /** Keeps no key in memory; whoever reads or writes next has the system unwrap it again. */
  forgetKey(): Promise<void> {
    return this.#queue.run(async () => this.#keys.forget())
  }

  #folderOf(userId: UserId): string {
    return join(this.#baseDir, userBucket(userId))
  }

  #formerPathOf(userId: UserId): string {
    return this.#folderOf(userId) + EXTENSION
  }

  async #list(userId: UserId): Promise<readonly string[]> {
    return (await namesIn(this.#folderOf(userId))).filter((name) => name.endsWith(EXTENSION))
  }

  #write(userId: UserId, record: UserRecord, key: Buffer): Promise<void> {
    return writeDataFile(join(this.#folderOf(userId), fileNameOf(record.id)), FORMAT, record, (salt) =>
      this.#keys.contentKey(key, salt, userId),
    )
  }

  #open(file: Buffer, userId: UserId, key: Buffer): Promise<unknown> {
    return openDataFile(file, (salt) => this.#keys.contentKey(key, salt, userId))
  }

  /**
   * Takes the file of a former version apart. It goes once each record has a file of its own; until then this gives
   * those that have none.
   */
  async #splitFormerFile(userId: UserId): Promise<readonly UserRecord[]> {
    const stored = await this.#formerFile.read(userId)
    if (stored === null) return []
    const findUnmoved = async () => {
      const names = new Set(await this.#list(userId))
      return Array.isArray(stored)
        ? stored.filter(isRecord).filter(({ id }) => !names.has(fileNameOf(id)))
        : []
    }
    try {
      const key = await this.#keys.findOrCreate(userId)
      await inTurns(await findUnmoved(), (record) => this.#write(userId, record, key))
      await rm(this.#formerPathOf(userId))
      return []
    } catch (error) {
      this.#logger.warn('The file of a former version stays for now:', error)
      return findUnmoved()
    }
  }
}
