type Listener = (...args: unknown[]) => void

/** The part of Node's event emitter that a preload script may use. */
export class Emitter {
  readonly #listeners = new Map<string, { listener: Listener; once: boolean }[]>()

  on(name: string, listener: Listener): this {
    return this.#add(name, { listener, once: false })
  }

  addListener(name: string, listener: Listener): this {
    return this.on(name, listener)
  }

  once(name: string, listener: Listener): this {
    return this.#add(name, { listener, once: true })
  }

  off(name: string, listener: Listener): this {
    const list = this.#listeners.get(name) ?? []
    const at = list.findLastIndex((entry) => entry.listener === listener)
    if (at >= 0) this.#listeners.set(name, list.toSpliced(at, 1))
    return this
  }

  removeListener(name: string, listener: Listener): this {
    return this.off(name, listener)
  }

  removeAllListeners(name?: string): this {
    if (name === undefined) this.#listeners.clear()
    else this.#listeners.delete(name)
    return this
  }

  listenerCount(name: string): number {
    return this.#listeners.get(name)?.length ?? 0
  }

  /** A listener that fails stops none of the others. */
  emit(name: string, ...args: unknown[]): boolean {
    const list = this.#listeners.get(name) ?? []
    for (const entry of list) {
      if (entry.once) this.off(name, entry.listener)
      try {
        entry.listener(...args)
      } catch (error) {
        reportError(error)
      }
    }
    return list.length > 0
  }

  #add(name: string, entry: { listener: Listener; once: boolean }): this {
    this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), entry])
    return this
  }
}
