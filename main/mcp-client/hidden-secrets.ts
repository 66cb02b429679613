import { isRecord, replaceEach } from '#shared/lib'

const HIDDEN = '•••'
/** Shorter ones stand in ordinary words. */
const SHORTEST = 8

/**
 * Servers quote the keys that they get, in errors as well as in answers. Where those are read or kept, people's keys
 * have no business.
 */
export class HiddenSecrets {
  readonly #secrets = new Set<string>()

  constructor(secrets: readonly string[] = []) {
    for (const secret of secrets) this.add(secret)
  }

  add(secret: string): void {
    if (secret.length < SHORTEST) return
    this.#secrets.add(secret)
    // The same in JSON.
    this.#secrets.add(JSON.stringify(secret).slice(1, -1))
  }

  hide(text: string): string {
    return replaceEach(text, this.#secrets, HIDDEN)
  }

  /** Hides secrets in all texts of a value, however deep they stand. */
  hideIn<Value>(value: Value): Value {
    return this.#without(value) as Value
  }

  #without(value: unknown): unknown {
    if (typeof value === 'string') return this.hide(value)
    if (Array.isArray(value)) return value.map((one) => this.#without(one))
    if (!isRecord(value)) return value
    return Object.fromEntries(
      Object.entries(value).map(([name, one]) => [this.hide(name), this.#without(one)]),
    )
  }
}
