import { sharedPromise } from '#shared/lib'
import type { Documents } from './documents.ts'
import type { JsonStore } from './json-store.ts'

/** Holds one document of the store in memory. It is loaded once and written back whole. */
export class LocalDataService<Key extends keyof Documents> {
  readonly storageKey: Key
  /** Hear of every change at once, before it is saved. */
  readonly changeListeners: (() => void)[] = []
  readonly #store: JsonStore
  readonly #initialData: Documents[Key]
  #data: Documents[Key]
  /** True once `data` is at least as new as the file: it was loaded, or somebody replaced it. */
  #isCurrent = false
  /** Counts the users whose data this was: changes that were begun for an earlier one are dropped. */
  #owner = 0

  constructor(store: JsonStore, storageKey: Key, initialData: Documents[Key]) {
    this.#store = store
    this.storageKey = storageKey
    this.#initialData = initialData
    this.#data = initialData
  }

  get data(): Documents[Key] {
    return this.#data
  }

  /** Replaces the document in memory; a load that still runs doesn't bring the old one back. */
  set data(data: Documents[Key]) {
    this.#data = data
    this.#isCurrent = true
    for (const listener of this.changeListeners) listener()
  }

  readonly initializeLocalData: () => Promise<Documents[Key]> = sharedPromise(async () => {
    const stored = await this.#store.read(this.storageKey)
    if (!this.#isCurrent) this.data = stored === undefined ? this.#data : this.fromStored(stored)
    return this.#data
  })

  /** Writes the document; one that was never loaded is loaded first, so that it isn't lost. */
  async saveData(): Promise<Documents[Key]> {
    // Without a pause for a loaded one: a sign-out that follows must find this write in the queue.
    if (!this.#isCurrent) await this.#loadForChange()
    await this.#store.write(this.storageKey, () => this.toStored(this.#data))
    return this.#data
  }

  /** Changes what is stored, rather than replacing it, and saves unless the same data came back. */
  async updateData(change: (data: Documents[Key]) => Documents[Key]): Promise<Documents[Key]> {
    const owner = this.#owner
    if (!this.#isCurrent) await this.#loadForChange()
    const changed = owner === this.#owner ? change(this.#data) : this.#data
    if (changed === this.#data) return changed
    this.data = changed
    return this.saveData()
  }

  /** The next user starts with nothing, also on disk: whatever the last one still had under way is lost. */
  forgetData(): Promise<Documents[Key]> {
    this.#owner++
    this.data = this.#initialData
    return this.saveData()
  }

  /** Loads the document before a change. If it can't be read, the change is made to an empty one. */
  async #loadForChange(): Promise<void> {
    await this.initializeLocalData().catch(() => {
      this.#isCurrent = true
    })
  }

  protected toStored(data: Documents[Key]): Documents[Key] {
    return data
  }

  protected fromStored(stored: Documents[Key]): Documents[Key] {
    return stored
  }
}
