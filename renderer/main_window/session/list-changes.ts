interface Entry {
  /** Missing only in what was never saved. */
  readonly id?: string
}

/** By its id each entry as it is now; null once it is gone. */
type Changes<Item extends Entry> = Map<Item['id'], Item | null>

/**
 * Remembers what happens to a list while the cloud is asked for it: an answer that was under way may be older than
 * the news that came meanwhile.
 */
export class ListChanges<Item extends Entry> {
  readonly #requests = new Set<Changes<Item>>()

  note(id: Item['id'], item: Item | null): void {
    for (const changes of this.#requests) changes.set(id, item)
  }

  /** Runs what asks for the list. It gets a function that brings an answer up to date. */
  async during<Result>(
    load: (upToDate: (answer: readonly Item[]) => Item[]) => Promise<Result>,
  ): Promise<Result> {
    const changes: Changes<Item> = new Map()
    this.#requests.add(changes)
    try {
      return await load((answer) => {
        const items = new Map(answer.map((item): [Item['id'], Item] => [item.id, item]))
        for (const [id, item] of changes) {
          if (item) items.set(id, item)
          else items.delete(id)
        }
        return [...items.values()]
      })
    } finally {
      this.#requests.delete(changes)
    }
  }
}
