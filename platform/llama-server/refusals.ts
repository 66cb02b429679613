import { basename } from 'node:path'
import { type ChatRequest, type Message, RequestError } from './request.ts'

/** What the real server refuses, which depends on the way in which each family of models writes conversations. */

const refuse = (message: string): never => {
  throw new RequestError(400, message)
}

/** A schema is turned into rules for what the model may write, which not everyone can be. */
const checkSchema = (root: unknown, isStrict: boolean): void => {
  const fail = (why: string) => refuse(`JSON schema conversion failed:\n${why}`)
  const types = ['object', 'array', 'string', 'number', 'integer', 'boolean', 'null']
  const seen = new Set<string>()

  const follow = (name: string): void => {
    if (!name.startsWith('#')) return
    if (!name.startsWith('#/')) fail(`Unsupported ref: ${name}`)
    const steps = name.slice(2).split('/')
    const target = steps.reduce<unknown>(
      (part, step) => (part as Record<string, unknown> | undefined)?.[step],
      root,
    )
    if (target === undefined) fail(`Error resolving ref ${name}`)
    const isCircular = (target as { $ref?: unknown }).$ref === name
    if (isCircular && isStrict) refuse('Failed to initialize samplers: failed to parse grammar')
    if (seen.has(name)) return
    seen.add(name)
    check(target)
  }

  const check = (schema: unknown): void => {
    const { $ref, type, properties, items, anyOf } = Object(schema) as Record<string, unknown>
    if (typeof $ref === 'string') {
      follow($ref)
      return
    }
    if (isStrict && (typeof schema === 'boolean' || (typeof type === 'string' && !types.includes(type))))
      fail(`Unrecognized schema: ${JSON.stringify(schema)}`)
    const parts = [...Object.values(Object(properties)), items, ...Object.values(Object(anyOf))]
    for (const part of parts) if (part !== undefined) check(part)
  }
  check(root)
}

/** Mistral's models were taught that people and assistant take turns, and how a call's id looks. */
const checkTurns = (messages: readonly Message[]): void => {
  const [first, ...others] = messages
  const spoken = (first?.role === 'system' ? others : messages).filter(
    ({ role, tool_calls: calls }) => role !== 'tool' && !calls?.length,
  )
  if (spoken.some(({ role }, index) => (role === 'user') !== (index % 2 === 0)))
    refuse(
      'After the optional system message, conversation roles must alternate user/assistant/user/assistant/...',
    )
  const ids = messages.flatMap(({ role, tool_calls: calls = [], tool_call_id: id }) => [
    ...calls.map((call) => call.id),
    ...(role === 'tool' ? [id] : []),
  ])
  if (ids.some((id) => id?.length !== 9))
    refuse('Tool call IDs should be alphanumeric strings with length 9!')
}

/** Fails as the real server does with the same request and a model of the family that the file's name tells. */
export const checkRequest = (
  { messages = [], tools = [] }: ChatRequest,
  path: string,
  readsImages: boolean,
): void => {
  const name = basename(path).toLowerCase()
  const [beforeLast, last] = messages.slice(-2)
  if (last?.role === 'assistant' && beforeLast?.role === 'assistant')
    refuse('Cannot have 2 or more assistant messages at the end of the list.')
  if (last?.role === 'assistant' && last.tool_calls?.length)
    refuse('Cannot continue an assistant message that contains tool calls.')
  for (const { function: call } of messages.flatMap(({ tool_calls: calls = [] }) => calls)) {
    try {
      JSON.parse(call.arguments)
    } catch (error) {
      throw new RequestError(500, `Failed to parse tool call arguments as JSON: ${error}`, {
        type: 'server_error',
      })
    }
  }
  const parts = messages.flatMap(({ content }) => (Array.isArray(content) ? content : []))
  if (!readsImages && parts.some(({ type }) => type === 'image_url'))
    throw new RequestError(500, 'image input is not supported', { type: 'server_error' })
  const isGemma = name.includes('gemma')
  for (const { function: tool } of tools) checkSchema(tool.parameters, !isGemma)
  if (name.includes('mistral')) checkTurns(messages)
}
