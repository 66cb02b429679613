import { rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, renamePatiently, type UserId } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { ConnectorLibrary, type LibraryParts } from './connector-library.ts'
import { ownFile } from './own-file.ts'
import { registeredIds } from './registration-file.ts'
import type { ConnectorSecrets } from './secrets.ts'

const logger = createLogger('[ConnectorLibraries]:')

/** The libraries of all people. Knows whose servers are worked with now. */
export class ConnectorLibraries {
  readonly #parts: LibraryParts
  #current: ConnectorLibrary

  constructor(baseDir: string, secrets: ConnectorSecrets) {
    this.#parts = { baseDir, secrets, queue: initializeQueue() }
    this.#current = new ConnectorLibrary(null, this.#parts)
  }

  get current(): ConnectorLibrary {
    return this.#current
  }

  /** Goes on with the servers of this user, who also gets those that belong to nobody. */
  setUser(userId: UserId): Promise<void> {
    const library = new ConnectorLibrary(userId, this.#parts)
    this.#current = library
    return this.#parts.queue.run(async () => {
      if (userId !== null) await this.#adoptUnownedServers(library)
    })
  }

  /**
   * Gives servers that were set up while nobody was signed in to the next user, unless they have one of that
   * name.
   */
  async #adoptUnownedServers({ userId, folder }: ConnectorLibrary): Promise<void> {
    const { baseDir, secrets } = this.#parts
    const unowned = new ConnectorLibrary(null, this.#parts).folder
    const taken = new Set(await registeredIds(folder))
    for (const id of await registeredIds(unowned)) {
      if (taken.has(id)) {
        logger.warn(`Left unowned server "${id}.json" in place — the id is taken`)
        continue
      }
      try {
        // The secrets first, and the old ones last: without them the server would be of no use to anybody.
        await secrets.copy(null, userId, id)
        await renamePatiently(ownFile(unowned, id), ownFile(folder, id))
        await secrets.remove(null, id)
      } catch (error) {
        logger.warn(`Failed to adopt unowned server "${id}.json":`, error)
      }
    }
    await rmdir(unowned).catch(() => {})
    await secrets.tidy(null)
    await rmdir(join(baseDir, ANONYMOUS_BUCKET)).catch(() => {})
  }
}
