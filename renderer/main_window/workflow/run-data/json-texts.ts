import { formatParamValue } from '#shared/lib'

const isJson = (value: unknown): value is object => typeof value === 'object' && value !== null

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** The object or list that a text is; also when it was written down as a text once more. */
export const parseJsonContent = (text: string): object | undefined => {
  const trimmed = text.trim()
  if (!/^[[{"]/.test(trimmed)) return undefined
  const value = parse(trimmed)
  const inner = typeof value === 'string' && /^\s*[[{]/.test(value) ? parse(value) : value
  return isJson(inner) ? inner : undefined
}

const fence = (value: object): string => `\`\`\`json\n${formatParamValue(value)}\n\`\`\``

/** What could begin a value, right after its first bracket. */
const BEGINNING = /^\s*(?:\{\s*(?:["}]|$)|\[\s*(?:[[\]{"\-\dtfn]|$))/

const MOST_LINES = 2000

/** So many characters are looked through for one text, which may be made to keep us busy. */
const MOST_CHARACTERS = 2_000_000

/** Finds where a value ends, by its brackets: parsing it anew at every line could take minutes. */
class BracketReader {
  #left = MOST_CHARACTERS

  /** The line that closes what the first one opens, if nothing else follows there. */
  lastLine(lines: readonly string[], first: number): number | undefined {
    let depth = 0
    for (let at = first; at < Math.min(lines.length, first + MOST_LINES); at += 1) {
      const line = lines[at] ?? ''
      this.#left -= line.length
      if (this.#left < 0) return undefined
      let isInText = false
      for (let place = 0; place < line.length; place += 1) {
        const sign = line[place]
        if (isInText && sign === '\\') place += 1
        else if (sign === '"') isInText = !isInText
        else if (isInText) continue
        else if (sign === '{' || sign === '[') depth += 1
        else if (sign === '}' || sign === ']') {
          depth -= 1
          if (depth === 0) return line.slice(place + 1).trim() === '' ? at : undefined
        }
      }
      // No text of JSON goes on in the next line.
      if (isInText) return undefined
    }
    return undefined
  }
}

/** Turns JSON in a text into blocks of code that people can read. */
export const fenceJsonBlocks = (text: string): string => {
  const whole = parseJsonContent(text)
  if (whole) return fence(whole)
  if (!/^\s*[[{]/m.test(text)) return text
  const lines = text.split('\n')
  const brackets = new BracketReader()
  const written: string[] = []
  let isCode = false
  for (let at = 0; at < lines.length; at += 1) {
    const line = lines[at] ?? ''
    if (/^\s*(?:```|~~~)/.test(line)) isCode = !isCode
    const last = !isCode && BEGINNING.test(line) ? brackets.lastLine(lines, at) : undefined
    const value = last === undefined ? undefined : parse(lines.slice(at, last + 1).join('\n'))
    if (last === undefined || !isJson(value)) {
      written.push(line)
      continue
    }
    written.push(fence(value))
    at = last
  }
  return written.join('\n')
}
