import { orderBy } from 'es-toolkit'
import { createLogger, type Logger, type UserId } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { EncryptedUserRecords } from './encrypted-user-records.ts'
import type { KeyParts } from './user-keys.ts'

interface Owned {
  readonly id: string
  /** Missing for what was made while nobody was signed in. */
  readonly userId?: string
  /** In milliseconds since 1970. */
  readonly createdAt: number
}

interface ListParts<Item> extends KeyParts {
  /**
   * Puts an item in order that a former version, or a run that ended in the middle, left behind. Null: nobody can use
   * it, and it stays on the disk unseen.
   */
  readonly settle?: (item: Item) => Item | null
}

/** What one user owns, while they are signed in. */
interface OwnList<Item> {
  readonly userId: UserId
  items: readonly Item[]
  loading: Promise<void> | null
}

const emptyListOf = (userId: UserId) => ({ userId, items: [], loading: null })

/**
 * The list of one kind of things that the signed-in person owns, newest first. It is kept in memory, and encrypted on
 * disk with a file for each of them, so that damage costs no other. What somebody made before signing in becomes theirs
 * with the next sign-in.
 */
export class EncryptedUserList<Item extends Owned> {
  readonly #records: EncryptedUserRecords
  readonly #settle: (item: Item) => Item | null
  readonly #logger: Logger
  readonly #turns = initializeQueue()
  /** Items that are on the disk as they are here. */
  readonly #stored = new WeakSet<Item>()
  #own: OwnList<Item> = emptyListOf(null)

  constructor({ settle = (item) => item, ...parts }: ListParts<Item>) {
    this.#records = new EncryptedUserRecords(parts)
    this.#settle = settle
    this.#logger = createLogger(`[EncryptedUserList:${parts.namespace}]:`)
  }

  get userId(): UserId {
    return this.#own.userId
  }

  /** Answers whether it is another user than before. */
  setUser(userId: UserId): boolean {
    if (userId === this.#own.userId) return false
    this.#own = emptyListOf(userId)
    return true
  }

  async read(): Promise<readonly Item[]> {
    for (;;) {
      const own = this.#own
      await this.#load(own)
      // Somebody else's list may be wanted by now.
      if (own === this.#own) return own.items
    }
  }

  /**
   * Makes a change that somebody asks for, or none when it can't be stored. `change` gets null when there is no such
   * item, which it may create, and answers null to remove it. The same item means that there is nothing to change.
   * Fails when another user has signed in meanwhile.
   */
  async change<Changed extends Item | null>(
    id: string,
    change: (item: Item | null, userId: UserId) => Changed,
  ): Promise<Changed> {
    const own = this.#own
    await this.#load(own)
    return this.#turns.run(async () => {
      if (own !== this.#own) throw new Error('Another user has signed in meanwhile')
      const before = own.items.find((item) => item.id === id) ?? null
      const after = change(before, own.userId)
      if (after === before) return after
      if (after) await this.#write(own, after)
      else await this.#records.remove(own.userId, [id])
      if (before && after) own.items = own.items.map((item) => (item === before ? after : item))
      else own.items = after ? [after, ...own.items] : own.items.filter((item) => item !== before)
      return after
    })
  }

  /**
   * Notes what has happened, for each item that it concerns. It stays in memory also when it can't be stored, which the
   * next note tries again. Answers whether there was anything new.
   */
  async note(change: (item: Item) => Item): Promise<boolean> {
    const own = this.#own
    try {
      await this.#load(own)
    } catch (error) {
      this.#logger.error('Nothing can be noted now:', error)
      return false
    }
    return this.#turns.run(async () => {
      const before = own.items
      own.items = before.map(change)
      await this.#save(own)
      return own.items.some((item, index) => item !== before[index])
    })
  }

  #load(own: OwnList<Item>): Promise<void> {
    own.loading ??= this.#turns
      .run(() => this.#read(own))
      .catch((error: unknown) => {
        // The next one who asks reads again.
        own.loading = null
        throw error
      })
    return own.loading
  }

  async #read(own: OwnList<Item>): Promise<void> {
    const { userId } = own
    const stored = (await this.#records.read(userId)) as readonly Item[]
    // They join later when they can't be read now.
    const made = userId === null ? [] : ((await this.#records.read(null).catch(() => [])) as readonly Item[])
    // They are for whoever is there now.
    if (own !== this.#own) return
    for (const item of stored) this.#stored.add(item)
    const ids = new Set(stored.map(({ id }) => id))
    const adopted = made.filter(({ id }) => !ids.has(id)).map((item) => ({ ...item, userId: userId ?? '' }))
    const items = [...stored, ...adopted].flatMap((item) => this.#settle(item) ?? [])
    own.items = orderBy(items, [({ createdAt }) => createdAt], ['desc'])
    await this.#save(own)
    if (made.length > 0) await this.#leaveToUser(own, made)
  }

  /** Removes what was made before signing in from where nobody is signed in, as far as its new owner has it. */
  async #leaveToUser(own: OwnList<Item>, made: readonly Item[]): Promise<void> {
    const kept = new Set(own.items.filter((item) => this.#stored.has(item)).map(({ id }) => id))
    const done = made.map(({ id }) => id).filter((id) => kept.has(id))
    try {
      await this.#records.remove(null, done)
      this.#logger.info(`${done.length} that were made while nobody was signed in belong to the user now`)
    } catch (error) {
      this.#logger.warn('What the user has taken over stays where it was, too:', error)
    }
  }

  async #save(own: OwnList<Item>): Promise<void> {
    try {
      for (const item of own.items) if (!this.#stored.has(item)) await this.#write(own, item)
    } catch (error) {
      this.#logger.error('What has happened can’t be stored now:', error)
    }
  }

  async #write({ userId }: OwnList<Item>, item: Item): Promise<void> {
    await this.#records.write(userId, item)
    this.#stored.add(item)
  }
}
