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
    let hidden = text
    for (const secret of this.#secrets) hidden = hidden.replaceAll(secret, HIDDEN)
    return hidden
  }

  /** Hides secrets in all texts of a value, however deep they stand. */
  hideIn<Value>(value: Value): Value {
    const text = JSON.stringify(value)
    const hidden = this.hide(text)
    return hidden === text ? value : (JSON.parse(hidden) as Value)
  }
}
