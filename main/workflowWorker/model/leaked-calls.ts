import { stripThinking } from './strip-thinking.ts'
import { asObject, DEEPEST_VALUE } from './tool-calls.ts'

/**
 * Models sometimes write a call into their text, each family in its own way, and the server doesn't notice. These
 * functions find it there.
 */

interface RecoveredToolCall {
  readonly name: string
  readonly args: Record<string, unknown>
}

type Names = ReadonlySet<string>

/** Some models put it around texts in their own way of writing calls. */
const QUOTE = '<|"|>'

/** The JSON value that begins here, up to the bracket that closes it. */
const readJson = (text: string): { readonly value: unknown; readonly length: number } | null => {
  let depth = 0
  let isInString = false
  for (let at = 0; at < text.length; at++) {
    const letter = text[at]
    if (isInString) {
      if (letter === '\\') at++
      else if (letter === '"') isInString = false
      continue
    }
    if (letter === '"') isInString = true
    else if (letter === '{' || letter === '[') depth++
    else if (letter === '}' || letter === ']') depth--
    if (depth > DEEPEST_VALUE) return null
    if (depth > 0) continue
    try {
      return { value: JSON.parse(text.slice(0, at + 1)), length: at + 1 }
    } catch {
      return null
    }
  }
  return null
}

/** Arguments may also come as a text that holds them. */
const argumentsOf = (value: unknown): Record<string, unknown> | null =>
  asObject(typeof value === 'string' && value.trim().startsWith('{') ? readJson(value.trim())?.value : value)

const parameterValue = (text: string): unknown => {
  const trimmed = text.trim()
  if (!/^[[{]/.test(trimmed)) return text
  const json = readJson(trimmed)
  return json?.length === trimmed.length ? json.value : text
}

const fromFunctionTags = (text: string, names: Names): RecoveredToolCall | null => {
  const [, name = '', body = ''] = /<function=([A-Za-z_][\w.-]*)>(.*?)<\/function>/s.exec(text) ?? []
  if (!names.has(name)) return null
  const parameters = body.matchAll(/<parameter=([^>\s]+)>\n?(.*?)\n?<\/parameter>/gs)
  const args = Object.fromEntries(
    Array.from(parameters, ([, key = '', value = '']) => [key, parameterValue(value)]),
  )
  return { name, args }
}

const fromTaggedJson = (text: string, names: Names): RecoveredToolCall | null => {
  const tag = /<tool_call>\s*(?=\{)/.exec(text)
  const call = tag && asObject(readJson(text.slice(tag.index + tag[0].length))?.value)
  if (!call || typeof call.name !== 'string' || !names.has(call.name)) return null
  const args = argumentsOf(call.arguments ?? call.parameters)
  return args && { name: call.name, args }
}

const fromMark = (text: string, names: Names): RecoveredToolCall | null => {
  const mark = /\[TOOL_CALLS\]\s*/.exec(text)
  if (!mark) return null
  const rest = text.slice(mark.index + mark[0].length)
  const head = /^([A-Za-z_][\w.-]*)\s*(?:\[CALL_ID\]\s*\w+\s*)?\[ARGS\]\s*/.exec(rest)
  if (head?.[1] && names.has(head[1])) {
    const args = rest[head[0].length] === '{' ? asObject(readJson(rest.slice(head[0].length))?.value) : null
    return args && { name: head[1], args }
  }
  const list = rest.startsWith('[') ? readJson(rest)?.value : null
  const first = Array.isArray(list) ? asObject(list[0]) : null
  if (typeof first?.name !== 'string' || !names.has(first.name)) return null
  const args = argumentsOf(first.arguments)
  return args && { name: first.name, args }
}

const withoutQuotes = (text: string): string => text.replace(/^["']+|["']+$/g, '').trim()

/** What stands between the brackets; the text begins behind the first. Null when none closes it. */
const bodyOf = (text: string, opening: string): string | null => {
  const closing = opening === '{' ? '}' : ')'
  let depth = 1
  for (let at = 0; at < text.length; at++) {
    if (text.startsWith(QUOTE, at)) {
      const end = text.indexOf(QUOTE, at + QUOTE.length)
      if (end < 0) return null
      at = end + QUOTE.length - 1
    } else if (text[at] === opening) depth++
    else if (text[at] === closing && --depth === 0) return text.slice(0, at)
  }
  return null
}

const keyOf = (text: string): string => {
  const key = text.trim()
  const isQuoted = key.length >= 2 * QUOTE.length && key.startsWith(QUOTE) && key.endsWith(QUOTE)
  return withoutQuotes(isQuoted ? key.slice(QUOTE.length, -QUOTE.length) : key)
}

const readPairs = (body: string): Record<string, string> => {
  const args: Record<string, string> = {}
  let rest = body
  for (;;) {
    rest = rest.replace(/^[,\s]+/, '')
    const colon = rest.indexOf(':')
    if (colon < 0) return args
    const key = keyOf(rest.slice(0, colon))
    rest = rest.slice(colon + 1).trimStart()
    const isQuoted = rest.startsWith(QUOTE)
    if (isQuoted) rest = rest.slice(QUOTE.length)
    const end = rest.indexOf(isQuoted ? QUOTE : ',')
    const value = end < 0 ? rest : rest.slice(0, end)
    if (key) args[key] = isQuoted ? value : withoutQuotes(value.trim())
    rest = end < 0 ? '' : rest.slice(end + (isQuoted ? QUOTE.length : 0))
  }
}

const wrappers =
  /^(?:\s*(?:<tool_call>|<\|tool_call>|<tool_call\|>|<\|tool_call\|>|```[A-Za-z]*|call:|tool_call:))*\s*/i

const fromCallSyntax = (text: string, names: Names): RecoveredToolCall | null => {
  const rest = text.replace(wrappers, '')
  const [head, name = '', opening = ''] = /^([A-Za-z_]\w*)\s*([{(])/.exec(rest) ?? []
  if (!head || !names.has(name)) return null
  const body = bodyOf(rest.slice(head.length), opening)
  return body === null ? null : { name, args: readPairs(body) }
}

/** The call that a text holds, of one of these tools; null when it is a text like any other. */
export const recoverLeakedToolCall = (text: string, toolNames: Names): RecoveredToolCall | null => {
  const spoken = stripThinking(text)
  for (const read of [fromFunctionTags, fromTaggedJson, fromMark, fromCallSyntax]) {
    const call = read(spoken, toolNames)
    if (call) return call
  }
  return null
}
