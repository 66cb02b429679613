import vm from 'node:vm'

/** Of a regular expression in all files. A plain text is found in time that grows only with the files. */
const LIMIT_MS = 2000
const PLAIN_LIMIT_MS = 60_000
const SHOWN_CHARS = 200

const escapeRegExp = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')

const script = new vm.Script(`(() => {
  const expression = new RegExp(pattern, 'i')
  const found = []
  const lines = text.split('\\n')
  for (let index = 0; index < lines.length && found.length < limit; index++)
    if (expression.test(lines[index])) found.push([index + 1, lines[index].trim().slice(0, ${SHOWN_CHARS})])
  return JSON.stringify(found)
})()`)

/** Finds lines by a pattern of the model, which may be one that never ends. */
export class LineSearch {
  /** Made once, since that takes longer than most searches. */
  readonly #world: vm.Context
  #leftMs: number

  /** Throws when it is no valid pattern. */
  constructor(pattern: string, isRegex: boolean) {
    const expression = isRegex ? pattern : escapeRegExp(pattern)
    new RegExp(expression)
    this.#world = vm.createContext({ pattern: expression })
    this.#leftMs = isRegex ? LIMIT_MS : PLAIN_LIMIT_MS
  }

  /** The numbers of the lines with their texts. Throws when all searches together take too long. */
  find(text: string, limit: number): readonly (readonly [line: number, text: string])[] {
    const start = performance.now()
    try {
      Object.assign(this.#world, { text, limit })
      return JSON.parse(script.runInContext(this.#world, { timeout: Math.max(1, Math.ceil(this.#leftMs)) }))
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'ERR_SCRIPT_EXECUTION_TIMEOUT') throw error
      throw new Error('The pattern takes too long. Search with a simpler one, or in fewer files.')
    } finally {
      this.#leftMs -= performance.now() - start
    }
  }
}
