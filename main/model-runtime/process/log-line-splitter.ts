/** Puts lines together again that arrive in pieces. */
export class LogLineSplitter {
  #rest = ''

  /** The lines that are complete now, without blank ones. */
  push(chunk: string): string[] {
    const lines = (this.#rest + chunk).split(/\r?\n/)
    this.#rest = lines.pop() ?? ''
    return lines.filter((line) => line.trim())
  }

  /** What is left when nothing more comes. */
  flush(): string[] {
    const rest = this.#rest
    this.#rest = ''
    return rest.trim() ? [rest] : []
  }
}
