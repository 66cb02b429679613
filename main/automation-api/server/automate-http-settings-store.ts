import { randomBytes } from 'node:crypto'
import { rename } from 'node:fs/promises'
import { join } from 'node:path'
import { JsonFile, type UserId, userBucket, writeFileAtomic } from '#main/node'
import type { SystemEncryption } from '#main/shell/stores'
import type { ToolPolicy } from '#shared/automation'
import { initializeQueue, isRecord, ToldError } from '#shared/lib'
import { i18n } from '#shared/localization'

/** Wishes that hold for every run of other programs. */
export interface AutomatePreferences {
  readonly toolPolicy?: ToolPolicy
  readonly defaultThinkingLevel?: string
}

interface ServerSettings {
  readonly enabled: boolean
  /** The access key in the clear. */
  readonly token: string
}

type PreferenceChanges = { readonly [Name in keyof AutomatePreferences]: AutomatePreferences[Name] | null }

export const SHORTEST_KEY = 24
const KEY_BYTES = 32

const createKey = (): string => randomBytes(KEY_BYTES).toString('base64url')

/**
 * Keeps whether other programs may ask the assistant, and the key with which they do. Each person has a switch and a
 * key of their own: what one of them has allowed must not be done in the name of the next.
 */
export class AutomateHttpSettingsStore {
  readonly #folder: string
  readonly #encryption: SystemEncryption
  readonly #queue = initializeQueue()
  #file: JsonFile
  #settings: ServerSettings | null = null
  #preferences: AutomatePreferences = {}
  /** Where programs reached the server last; undefined before its first start, and in files of former versions. */
  #port: number | undefined

  constructor(folder: string, encryption: SystemEncryption) {
    this.#folder = folder
    this.#encryption = encryption
    this.#file = this.#fileOf(null)
  }

  /** Whose switch and key count from now on. */
  setUser(userId: UserId): Promise<void> {
    return this.#queue.run(async () => {
      this.#file = this.#fileOf(userId)
      this.#settings = null
      this.#preferences = {}
      this.#port = undefined
      // Former versions had one file for everybody. It belongs to whoever is signed in first.
      const former = join(this.#folder, 'automate-http-server.json')
      if (userId !== null) await rename(former, this.#file.path).catch(() => undefined)
    })
  }

  isSecureStorageAvailable(): boolean {
    return this.#encryption.isEncryptionAvailable()
  }

  /** Whether the server was left on. Doesn't open the key, and makes none. */
  async wasEnabled(): Promise<boolean> {
    const stored = await this.#file.read().catch(() => undefined)
    return isRecord(stored) && stored.enabled === true
  }

  get(): Promise<ServerSettings> {
    return this.#queue.run(() => this.#load())
  }

  getPreferences(): Promise<AutomatePreferences> {
    return this.#queue.run(async () => {
      await this.#load()
      return structuredClone(this.#preferences)
    })
  }

  /** Null takes a preference away; one that isn't named stays. */
  updatePreferences(changes: PreferenceChanges): Promise<AutomatePreferences> {
    return this.#queue.run(async () => {
      const settings = await this.#load()
      const changed = Object.entries({ ...this.#preferences, ...structuredClone(changes) })
      this.#preferences = Object.fromEntries(changed.filter(([, value]) => value !== null))
      await this.#write(settings)
      return structuredClone(this.#preferences)
    })
  }

  setEnabled(enabled: boolean): Promise<ServerSettings> {
    return this.#queue.run(async () => this.#change({ ...(await this.#load()), enabled }))
  }

  /**
   * Notes where programs reach the server from now on. Another port than last time gets a new key: another account of
   * this computer may listen at the former one, and hears the key from every program that still asks there.
   */
  moveTo(port: number, usualPort: number): Promise<{ readonly token: string; readonly isKeyNew: boolean }> {
    return this.#queue.run(async () => {
      const settings = await this.#load()
      const isKeyNew = port !== (this.#port ?? usualPort)
      const isNoted = port === this.#port
      this.#port = port
      if (isKeyNew) await this.#change({ ...settings, token: createKey() })
      else if (!isNoted) await this.#write(settings)
      return { token: (this.#settings ?? settings).token, isKeyNew }
    })
  }

  /** Also mends a file that can't be read any more: it is made anew, with the server off. */
  regenerateToken(): Promise<ServerSettings> {
    return this.#queue.run(async () => {
      const enabled = await this.#load().then(
        (settings) => settings.enabled,
        () => false,
      )
      this.#requireStorage()
      return this.#change({ enabled, token: createKey() })
    })
  }

  #fileOf(userId: UserId): JsonFile {
    return new JsonFile(join(this.#folder, `automate-http-server-${userBucket(userId)}.json`))
  }

  async #load(): Promise<ServerSettings> {
    if (this.#settings) return this.#settings
    this.#requireStorage()
    const stored = await this.#file.read()
    if (stored === undefined) return this.#change({ enabled: false, token: createKey() })
    const { schemaVersion, enabled, encryptedToken, port, preferences } = isRecord(stored) ? stored : {}
    const isSound = schemaVersion === 1 && typeof enabled === 'boolean' && typeof encryptedToken === 'string'
    if (!isSound || !encryptedToken) throw new Error('The saved Automate HTTP server settings are invalid')
    const token = this.#encryption.decryptString(Buffer.from(encryptedToken, 'base64'))
    if (token.length < SHORTEST_KEY) throw new Error('The saved Automate HTTP server key is invalid')
    this.#port = typeof port === 'number' ? port : undefined
    this.#preferences = isRecord(preferences) ? preferences : {}
    this.#settings = { enabled, token }
    return this.#settings
  }

  async #change(settings: ServerSettings): Promise<ServerSettings> {
    this.#settings = settings
    await this.#write(settings)
    return settings
  }

  async #write({ enabled, token }: ServerSettings): Promise<void> {
    this.#requireStorage()
    const stored = {
      schemaVersion: 1,
      enabled,
      encryptedToken: this.#encryption.encryptString(token).toString('base64'),
      ...(this.#port !== undefined && { port: this.#port }),
      ...(Object.keys(this.#preferences).length > 0 && { preferences: this.#preferences }),
    }
    await writeFileAtomic(this.#file.path, `${JSON.stringify(stored, null, 2)}\n`)
  }

  #requireStorage(): void {
    if (!this.isSecureStorageAvailable())
      throw new ToldError(i18n.t('common:extensions.automateHttpServer.secureStorageUnavailable'))
  }
}
