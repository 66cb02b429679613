import { rmdir } from 'node:fs/promises'
import { join } from 'node:path'
import { ANONYMOUS_BUCKET, createLogger, renamePatiently, type UserId } from '#main/node'
import { initializeQueue } from '#shared/lib'
import { ConnectorLibrary, type LibraryParts } from './connector-library.ts'
import { ownFile } from './own-file.ts'
import { registeredIds } from './registration-file.ts'
import type { ConnectorSecrets } from './secrets.ts'

const logger = createLogger('[McpService]:')

/** Knows whose servers are worked with now, and passes on to their library what is asked for. */
export class McpLibrary {
  readonly #parts: LibraryParts
  #current: ConnectorLibrary

  constructor(baseDir: string, secrets: ConnectorSecrets) {
    this.#parts = { baseDir, secrets, queue: initializeQueue() }
    this.#current = new ConnectorLibrary(null, this.#parts)
  }

  /**
   * The library of the person of now. What takes its time, such as a sign-in, takes it first and goes on with it:
   * nothing of it lands with somebody else.
   */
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

  readonly list: ConnectorLibrary['list'] = () => this.#current.list()
  readonly read: ConnectorLibrary['read'] = (id) => this.#current.read(id)
  readonly secretTexts: ConnectorLibrary['secretTexts'] = () => this.#current.secretTexts()
  readonly create: ConnectorLibrary['create'] = (input) => this.#current.create(input)
  readonly update: ConnectorLibrary['update'] = (change) => this.#current.update(change)
  readonly importRegistration: ConnectorLibrary['importRegistration'] = (input, meta) =>
    this.#current.importRegistration(input, meta)
  readonly setRemoteMeta: ConnectorLibrary['setRemoteMeta'] = (id, meta) =>
    this.#current.setRemoteMeta(id, meta)
  readonly disable: ConnectorLibrary['disable'] = (ids) => this.#current.disable(ids)
  readonly delete: ConnectorLibrary['delete'] = (id) => this.#current.delete(id)
  readonly setSecret: ConnectorLibrary['setSecret'] = (...secret) => this.#current.setSecret(...secret)
  readonly clearSecret: ConnectorLibrary['clearSecret'] = (...secret) => this.#current.clearSecret(...secret)
  readonly changeSecrets: ConnectorLibrary['changeSecrets'] = (id, change) =>
    this.#current.changeSecrets(id, change)
  readonly setOauthClientCredentials: ConnectorLibrary['setOauthClientCredentials'] = (id, client) =>
    this.#current.setOauthClientCredentials(id, client)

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
