/** The switches of this start, for the application to read and for the browser to obey. */
export class CommandLine {
  readonly #switches = new Map<string, string>()

  constructor(args: readonly string[]) {
    for (const argument of args) {
      const match = /^--([^=]+)(?:=(.*))?$/s.exec(argument)
      if (match?.[1]) this.#switches.set(match[1].toLowerCase(), match[2] ?? '')
    }
  }

  appendSwitch(name: string, value?: string): void {
    this.#switches.set(name.toLowerCase(), value ?? '')
  }

  hasSwitch(name: string): boolean {
    return this.#switches.has(name.toLowerCase())
  }

  getSwitchValue(name: string): string {
    return this.#switches.get(name.toLowerCase()) ?? ''
  }

  removeSwitch(name: string): void {
    this.#switches.delete(name.toLowerCase())
  }

  /** All of them in the form in which they were given. */
  get switches(): string[] {
    return [...this.#switches].map(([name, value]) => (value ? `--${name}=${value}` : `--${name}`))
  }
}
