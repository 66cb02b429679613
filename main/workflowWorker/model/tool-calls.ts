import { isRecord } from '#shared/lib'
import { newCallId, soundCallId } from './chat-messages.ts'

type Values = Record<string, unknown>

/** A call as the model server tells of it. */
export interface ServerToolCall {
  readonly id?: string
  readonly function?: { readonly name?: string; readonly arguments?: string | null }
}

export interface NativeToolCall {
  readonly name: string
  readonly args: Values
  readonly id: string
}

/** The model wrote something else than JSON. */
export interface ToolArgParseError {
  readonly id: string
  readonly name: string
  readonly rawArguments: string
}

export const asObject = (value: unknown): Values | null => (isRecord(value) ? value : null)

/** No tool takes anything near it, and much deeper ones can't be written down again. */
export const DEEPEST_VALUE = 100

const isTooDeep = (json: string): boolean => {
  let depth = 0
  let isInString = false
  for (let at = 0; at < json.length; at++) {
    const letter = json[at]
    if (letter === '"') isInString = !isInString
    else if (isInString) at += letter === '\\' ? 1 : 0
    else if (letter === '[' || letter === '{') depth++
    else if (letter === ']' || letter === '}') depth--
    if (depth > DEEPEST_VALUE) return true
  }
  return false
}

/** Calls whose arguments can't be read stay in the list, without any. */
export const parseNativeToolCalls = (
  calls: readonly ServerToolCall[],
): {
  readonly toolCalls: readonly NativeToolCall[]
  readonly argParseErrors: readonly ToolArgParseError[]
} => {
  const argParseErrors: ToolArgParseError[] = []
  const ids = new Set<string>()
  const toolCalls = calls.flatMap(({ id: givenId, function: called }): NativeToolCall[] => {
    if (!called?.name) return []
    const { name, arguments: rawArguments } = called
    const sound = soundCallId(givenId)
    // Some models give all calls of an answer the same one, and results are told apart by it.
    const id = ids.has(sound) ? newCallId() : sound
    ids.add(id)
    if (!rawArguments) return [{ name, args: {}, id }]
    try {
      const args = isTooDeep(rawArguments) ? null : asObject(JSON.parse(rawArguments))
      if (args) return [{ name, args, id }]
    } catch {
      // Told below.
    }
    argParseErrors.push({ id, name, rawArguments })
    return [{ name, args: {}, id }]
  })
  return { toolCalls, argParseErrors }
}

/**
 * Whether the server refused what its own model wrote: a token that means nothing, or a call that isn't one. The
 * model may do better the next time.
 */
export const isUnusedTokenRejection = (error: unknown): boolean =>
  error instanceof Error &&
  /^llama-server responded 500:.*(?:<unused\d+>|The model produced output that does not match the expected)/s.test(
    error.message,
  )
