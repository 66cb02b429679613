import type { ToldList } from '#shared/ipc'

/** Sends a long list to a window only when it has changed. What hasn't changed in it must be the same objects. */
export class ListTeller<Entry> {
  #latest: ToldList<Entry> = { number: 0, entries: [] }

  answer(entries: readonly Entry[], known: number | undefined): ToldList<Entry> | null {
    const { number, entries: before } = this.#latest
    const isSame =
      entries.length === before.length && entries.every((entry, index) => entry === before[index])
    if (!isSame) this.#latest = { number: number + 1, entries }
    return this.#latest.number === known ? null : this.#latest
  }
}
