import { createLogger, type Logger, type UserId } from '#main/node'
import { EncryptedUserJsonFile } from './encrypted-user-json-file.ts'
import type { KeyParts } from './user-keys.ts'

interface Owned {
  readonly id: string
  /** Missing for what was made while nobody was signed in. */
  readonly userId?: string
}

interface ListParts<Item> extends KeyParts {
  /** Puts in order what former versions, or a run that ended in the middle, left behind. The same list: nothing to do. */
  readonly settle?: (items: readonly Item[]) => readonly Item[]
}

const isOwned = (value: unknown): value is Owned =>
  typeof (value as Owned | null | undefined)?.id === 'string'

/**
 * The list of one kind of things that the signed-in person owns. It is kept in memory, and encrypted on disk in one
 * file for each user. What somebody made before signing in becomes theirs with the next sign-in.
 */
export class EncryptedUserList<Item extends Owned> {
  readonly #file: EncryptedUserJsonFile
  readonly #settle: (items: readonly Item[]) => readonly Item[]
  readonly #logger: Logger
  #userId: UserId = null
  #items: readonly Item[] = []
  /** The list of the current user, once somebody has asked for it. */
  #loading: Promise<void> | null = null

  constructor({ settle = (items) => items, ...parts }: ListParts<Item>) {
    this.#file = new EncryptedUserJsonFile(parts)
    this.#settle = settle
    this.#logger = createLogger(`[EncryptedUserList:${parts.namespace}]:`)
  }

  get userId(): UserId {
    return this.#userId
  }

  /** Answers whether it is another user than before. */
  setUser(userId: UserId): boolean {
    if (userId === this.#userId) return false
    this.#userId = userId
    this.#items = []
    this.#loading = null
    return true
  }

  async read(): Promise<readonly Item[]> {
    for (;;) {
      const userId = this.#userId
      await this.#load()
      // Somebody else's list may be wanted by now.
      if (userId === this.#userId) return this.#items
    }
  }

  /**
   * Changes the list, and is done once the change is on the disk. The same list means that there was nothing to change.
   * A change belongs to the user who asked for it: when that is no longer the current one, it fails.
   */
  async change<Result>(
    change: (items: readonly Item[], userId: UserId) => readonly [readonly Item[], Result],
  ): Promise<Result> {
    const userId = this.#userId
    await this.#load()
    if (userId !== this.#userId) throw new Error('Another user has signed in meanwhile')
    const [items, result] = change(this.#items, userId)
    if (items !== this.#items) {
      this.#items = items
      await this.#file.write(userId, items)
    }
    return result
  }

  /** Gives up changes that could not be stored: what is on the disk counts. */
  reload(): void {
    this.#loading = null
  }

  #load(): Promise<void> {
    if (this.#loading) return this.#loading
    const loading = this.#readFor(this.#userId).catch((error: unknown) => {
      // The next one who asks reads again.
      if (this.#loading === loading) this.#loading = null
      throw error
    })
    this.#loading = loading
    return loading
  }

  async #readFor(userId: UserId): Promise<void> {
    const stored = await this.#stored(userId)
    // They join later when they can't be read now.
    const made = userId === null ? [] : await this.#stored(null).catch(() => [])
    if (userId !== this.#userId) return
    const ids = new Set(stored.map(({ id }) => id))
    const adopted = made.filter(({ id }) => !ids.has(id)).map((item) => ({ ...item, userId: userId ?? '' }))
    const all = adopted.length > 0 ? [...stored, ...adopted] : stored
    const items = this.#settle(all)
    this.#items = items
    if (items !== stored) await this.#file.write(userId, items)
    if (made.length === 0) return
    this.#logger.info(`Adopted ${adopted.length} that were made while nobody was signed in`)
    await this.#file.remove(null)
  }

  async #stored(userId: UserId): Promise<readonly Item[]> {
    const value = await this.#file.read(userId)
    return Array.isArray(value) ? (value.filter(isOwned) as Item[]) : []
  }
}
