import { existsSync } from 'node:fs'
import fs from 'node:fs/promises'
import { join } from 'node:path'
import { JsonFile, writeFileAtomic } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { type Documents, documentChecks } from './documents.ts'

/**
 * The main process's key-value store: one JSON file per key in a folder of its own. Writes run one
 * after another, so clearing the store also removes what was still on its way.
 */
export class JsonStore {
  readonly #folder: string
  readonly #queue = initializeQueue()
  /** Lies beside the folder while that holds documents which could not be removed: they count as gone. */
  readonly #leftoverMark: string
  #isLeftOver: boolean

  constructor(folder: string) {
    this.#folder = folder
    this.#leftoverMark = `${folder}.cleared`
    this.#isLeftOver = existsSync(this.#leftoverMark)
  }

  /** The document, or `undefined` when it was never written. Throws when it can't be read. */
  readSync<Key extends keyof Documents>(key: Key): Documents[Key] | undefined {
    if (this.#isLeftOver) return undefined
    return this.#checked(key, this.#fileOf(key).readSync())
  }

  /**
   * As `readSync`. A document that can't be read is set aside beside its place, so that the next save
   * neither fails nor destroys what might be rescued.
   */
  async read<Key extends keyof Documents>(key: Key): Promise<Documents[Key] | undefined> {
    return this.#queue.run(async () => {
      if (this.#isLeftOver) {
        await this.#removeAll().catch(() => undefined)
        return undefined
      }
      const file = this.#fileOf(key)
      try {
        return this.#checked(key, await file.read())
      } catch (error) {
        await fs.rename(file.path, `${file.path}.unreadable-${Date.now()}`).catch(() => undefined)
        throw error
      }
    })
  }

  /** Saves the document as it is when its turn has come. */
  write<Key extends keyof Documents>(key: Key, document: () => Documents[Key]): Promise<void> {
    return this.#queue.run(async () => {
      if (this.#isLeftOver) await this.#removeAll()
      await this.#fileOf(key).write(document())
    })
  }

  /** Removes every document. When that fails they stay on disk, and are never read again. */
  clear(): Promise<void> {
    return this.#queue.run(() => this.#removeAll())
  }

  async #removeAll(): Promise<void> {
    try {
      await fs.rm(this.#folder, { recursive: true, force: true, maxRetries: 5 })
      await fs.rm(this.#leftoverMark, { force: true })
      this.#isLeftOver = false
    } catch (error) {
      this.#isLeftOver = true
      await writeFileAtomic(this.#leftoverMark, '')
      throw error
    }
  }

  #fileOf(key: keyof Documents): JsonFile {
    return new JsonFile(join(this.#folder, `${key}.json`))
  }

  #checked<Key extends keyof Documents>(key: Key, value: unknown): Documents[Key] | undefined {
    if (value === undefined || documentChecks[key](value)) return value
    throw new SyntaxError(`The document "${key}" doesn't hold what its name says`)
  }
}
