import type { DictationLanguageCommand } from './language-commands.ts'

export interface DictationLanguageResult {
  /** The one in force now. */
  readonly language: string
  readonly changed: boolean
  /** There was no language to go back to. */
  readonly noPrevious?: true
}

/** In which language somebody dictates, until they end it: theirs, unless they said another. */
export class DictationLanguageState {
  #current: string | null = null
  #previous: string | null = null

  resolve(defaultLanguage: string): string {
    return this.#current ?? defaultLanguage
  }

  reset(): void {
    this.#current = null
    this.#previous = null
  }

  apply(command: DictationLanguageCommand, defaultLanguage: string): DictationLanguageResult {
    const inForce = this.resolve(defaultLanguage)
    const next = command.kind === 'set' ? command.language : this.#previous
    if (command.kind === 'toggle' && (next === null || next === inForce))
      return { language: inForce, changed: false, noPrevious: true }
    if (next === null || next === inForce) return { language: inForce, changed: false }
    this.#previous = inForce
    this.#current = next
    return { language: next, changed: true }
  }
}
