import { rm } from 'node:fs/promises'
import { join } from 'node:path'
import { createLogger, type Logger, type UserId, userBucket } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { openDataFile, readIfThere, setAside, writeDataFile } from './data-file.ts'
import { type KeyParts, UserKeys } from './user-keys.ts'

const FORMAT = 1

/**
 * One kind of private data, kept encrypted on disk, each user's in files of their own. A lost or foreign
 * key never stops the owner: what nobody can read any more is set aside and counts as not there. Large data is read and
 * written in pieces, so that it holds up nothing else.
 */
export class EncryptedUserJsonFile {
  readonly #baseDir: string
  readonly #keys: UserKeys
  readonly #queue = initializeQueue()
  readonly #logger: Logger

  /** Whoever has the keys of these data hands them over, so that the system unwraps each only once. */
  constructor(parts: KeyParts, keys?: UserKeys) {
    this.#baseDir = parts.baseDir
    this.#logger = createLogger(`[EncryptedUserJsonFile:${parts.namespace}]:`)
    this.#keys = keys ?? new UserKeys(parts, this.#logger)
  }

  /** The stored value; null when there is none or it can't be read. Fails while its key can't be had, which may pass. */
  read(userId: UserId): Promise<unknown> {
    return this.#queue.run(async () => {
      const path = this.#pathOf(userId)
      const file = await readIfThere(path)
      if (!file) return null
      const key = await this.#keys.find(userId)
      try {
        if (!key) throw new Error('Data file present without its key file')
        return await openDataFile(file, (salt) => this.#keys.contentKey(key, salt, userId))
      } catch (error) {
        await setAside(path, error, this.#logger)
        return null
      }
    })
  }

  /** The value must not change until it is written. */
  write(userId: UserId, value: unknown): Promise<void> {
    return this.#queue.run(async () => {
      const key = await this.#keys.findOrCreate(userId)
      await writeDataFile(this.#pathOf(userId), FORMAT, value, (salt) =>
        this.#keys.contentKey(key, salt, userId),
      )
    })
  }

  /** Deletes the user's data together with its key. */
  remove(userId: UserId): Promise<void> {
    return this.#queue.run(async () => {
      await rm(this.#pathOf(userId), { force: true })
      await this.#keys.remove(userId)
    })
  }

  #pathOf(userId: UserId): string {
    return join(this.#baseDir, `${userBucket(userId)}.enc`)
  }
}
