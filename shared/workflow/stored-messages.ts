import type { ModelTraceEntry } from '#shared/ai-history'

interface StoredToolCall {
  readonly id: string
  readonly name: string
  readonly args: unknown
  readonly type: 'tool_call'
}

/**
 * A message of the assistant's conversation in the form in which its framework stores it. It is plain JSON, so
 * that the main process can keep and make conversations without loading that framework.
 */
export interface StoredMessage {
  readonly type: 'human' | 'ai' | 'tool' | 'system'
  readonly data: {
    readonly content: unknown
    readonly role?: string
    readonly name?: string
    readonly id?: string
    readonly tool_call_id?: string
    readonly tool_calls?: readonly StoredToolCall[]
    readonly additional_kwargs?: Readonly<Record<string, unknown>>
    readonly response_metadata?: Readonly<Record<string, unknown>>
    readonly [more: string]: unknown
  }
}

/** The conversation that a model's trace tells of, for a run that goes on with it. */
export const reconstructConversationFromTrace = (
  trace: readonly ModelTraceEntry[],
): readonly StoredMessage[] => {
  let calls = 0
  let lastCallId = ''
  return trace.flatMap((entry): StoredMessage[] => {
    const { role, content = '', reasoning, toolCalls = [], toolCallId, name, marks } = entry
    const additional_kwargs = marks ? { marks } : {}
    if (role === 'system') return []
    if (role === 'user') return [{ type: 'human', data: { content, additional_kwargs } }]
    if (role === 'tool') {
      const tool_call_id = toolCallId || lastCallId || `call_${calls}`
      return [{ type: 'tool', data: { content, tool_call_id, ...(name && { name }), additional_kwargs } }]
    }
    const tool_calls = toolCalls.map(({ id, name: tool, args }): StoredToolCall => {
      calls++
      return { id: id || `call_${calls}`, name: tool, args: args ?? {}, type: 'tool_call' }
    })
    lastCallId = tool_calls.at(-1)?.id ?? lastCallId
    return [{ type: 'ai', data: { content, tool_calls, additional_kwargs: reasoning ? { reasoning } : {} } }]
  })
}
