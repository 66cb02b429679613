type Change = () => void

/**
 * For a list of which news come in while the cloud is asked for it. Its answer may be older than they are, so they
 * are taken in once more on top of it.
 */
export class ListNews {
  readonly #requests = new Set<Change[]>()

  take(change: Change): void {
    for (const changes of this.#requests) changes.push(change)
    change()
  }

  /** Runs what asks for the list, and calls `takeAgain` as soon as it holds the answer. */
  async during<Result>(load: (takeAgain: () => void) => Promise<Result>): Promise<Result> {
    const changes: Change[] = []
    this.#requests.add(changes)
    try {
      return await load(() => {
        for (const change of changes) change()
      })
    } finally {
      this.#requests.delete(changes)
    }
  }
}

interface Dated {
  readonly modifiedDate?: string
}

/** Whether the account took the first record after the other one. Answers and news may arrive in another order. */
export const isLater = (one: Dated | undefined, other: Dated): boolean =>
  Date.parse(one?.modifiedDate ?? '') > Date.parse(other.modifiedDate ?? '')
