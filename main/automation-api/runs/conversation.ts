import type { CallerMessage, ClientToolCall } from '#shared/automation'
import { isRecord } from '#shared/lib'
import { asList, asObject, isMissing } from './checks.ts'

const MOST_MESSAGES = 256

interface NormalizedConversation {
  readonly systemPrompt: string
  readonly messages: readonly CallerMessage[]
}

const textOfPart = (part: unknown, label: string): string => {
  if (typeof part === 'string') return part
  const { type, text } = isRecord(part) ? part : {}
  if ((type === 'text' || type === 'input_text') && typeof text === 'string') return text
  throw new Error(`${label} has type "${String(type)}"; only text content is supported`)
}

const textOf = (content: unknown, label: string): string => {
  if (typeof content === 'string') return content
  if (!Array.isArray(content)) throw new Error(`${label}.content must be a string or an array of text parts`)
  return content.map((part, index) => textOfPart(part, `${label}.content[${index}]`)).join('\n')
}

/** A program may answer a call with anything. */
const toolResultOf = (content: unknown): string => {
  if (typeof content === 'string') return content
  const texts = Array.isArray(content) ? content.map((part) => (isRecord(part) ? part.text : undefined)) : []
  const isText = texts.length > 0 && texts.every((text) => typeof text === 'string')
  return isText ? texts.join('\n') : JSON.stringify(content ?? null)
}

const argumentsOf = (value: unknown, label: string): ClientToolCall['arguments'] => {
  if (isMissing(value) || value === '') return {}
  if (isRecord(value)) return value
  if (typeof value !== 'string') throw new Error(`${label} must be a JSON string`)
  let parsed: unknown
  try {
    parsed = JSON.parse(value)
  } catch {
    throw new Error(`${label} is not valid JSON`)
  }
  return isRecord(parsed) ? parsed : { value: parsed }
}

const toolCallsOf = (value: unknown, label: string): readonly ClientToolCall[] => {
  if (isMissing(value)) return []
  if (!Array.isArray(value)) throw new Error(`${label} must be an array`)
  return value.map((call: unknown, index) => {
    const entry = `${label}[${index}]`
    const { id, function: called } = isRecord(call) ? call : {}
    if (typeof id !== 'string' || !id) throw new Error(`${entry}.id is required`)
    const { name, arguments: args } = isRecord(called) ? called : {}
    if (typeof name !== 'string' || !name) throw new Error(`${entry}.function.name is required`)
    return { id, name, arguments: argumentsOf(args, `${entry}.function.arguments`) }
  })
}

const messageOf = (message: Readonly<Record<string, unknown>>, label: string): CallerMessage => {
  const { role, content, tool_calls: calls, tool_call_id: toolCallId, name } = message
  if (role === 'user') return { role, content: textOf(content, label) }
  if (role === 'assistant') {
    const toolCalls = toolCallsOf(calls, `${label}.tool_calls`)
    const text = isMissing(content) ? '' : textOf(content, label)
    return { role, content: text, ...(toolCalls.length > 0 && { toolCalls }) }
  }
  if (role !== 'tool') throw new Error(`${label}.role must be system, developer, user, assistant or tool`)
  if (typeof toolCallId !== 'string' || !toolCallId)
    throw new Error(`${label}.tool_call_id is required on a tool message`)
  return {
    role,
    content: toolResultOf(content),
    toolCallId,
    ...(typeof name === 'string' && name && { name }),
  }
}

/** Takes a conversation in the form that programs have for language models. */
export const normalizeConversation = (value: unknown): NormalizedConversation => {
  const given = asList(value, 'messages', MOST_MESSAGES, 'messages')
  if (given.length === 0) throw new Error('messages must contain at least one message')
  const system: string[] = []
  const messages = given.flatMap((one, index) => {
    const label = `messages[${index}]`
    const message = asObject(one, label)
    if (message.role !== 'system' && message.role !== 'developer') return messageOf(message, label)
    system.push(textOf(message.content, label))
    return []
  })
  if (!messages.some(({ role }) => role === 'user'))
    throw new Error('messages must contain at least one user message')
  const last = messages.at(-1)
  if (last?.role === 'assistant' && !last.toolCalls)
    throw new Error('The last message must be a user or tool message — there is nothing to reply to')
  return { systemPrompt: joinTexts(...system), messages }
}

export const latestUserText = (messages: readonly CallerMessage[]): string | undefined =>
  messages.findLast(({ role }) => role === 'user')?.content

/** Joins those that say something, with a blank line between them. */
export const joinTexts = (...texts: readonly (string | undefined)[]): string =>
  texts.filter((text) => text?.trim()).join('\n\n')
