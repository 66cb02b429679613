import { type AnswerFormat, type AutomateRunRecord, failureOf } from '../runs/index.ts'
import { errorEnvelope } from '../server/index.ts'
import { encodeChatToolCallId } from './tool-call-ids.ts'

export interface ChatOptions {
  readonly stream: boolean
  readonly includeUsage: boolean
  readonly modelId: string
  /** The answer carries the run's whole record. */
  readonly includeRecord: boolean
}

const seconds = (ms: number): number => Math.floor(ms / 1000)

const usageOf = ({ usage }: AutomateRunRecord) => {
  const { inputTokens = 0, outputTokens = 0 } = usage ?? {}
  return {
    prompt_tokens: inputTokens,
    completion_tokens: outputTokens,
    total_tokens: inputTokens + outputTokens,
  }
}

const replyOf = ({ answer, finalAnswer = answer, toolCalls, resumeToken = '' }: AutomateRunRecord) => {
  if (!toolCalls) return { content: finalAnswer }
  const calls = toolCalls.map(({ id, name, arguments: args }) => ({
    id: encodeChatToolCallId(resumeToken, id),
    type: 'function',
    function: { name, arguments: JSON.stringify(args) },
  }))
  return { content: null, tool_calls: calls }
}

const toChatCompletion = (record: AutomateRunRecord, { modelId, includeRecord }: ChatOptions) => ({
  id: record.requestId,
  object: 'chat.completion',
  created: seconds(Date.parse(record.completedAt)),
  model: modelId,
  choices: [
    {
      index: 0,
      message: { role: 'assistant', ...replyOf(record) },
      finish_reason: record.toolCalls ? 'tool_calls' : 'stop',
      logprobs: null,
    },
  ],
  usage: usageOf(record),
  ...(includeRecord && { norvanta: record }),
})

/** The format that clients of language models speak. */
export const chatFormat = (options: ChatOptions): AnswerFormat => {
  const { stream: isStreamed, modelId, includeUsage, includeRecord } = options
  const chunk = (id: string, choices: readonly object[], more: object = {}) => ({
    id,
    object: 'chat.completion.chunk',
    created: seconds(Date.now()),
    model: modelId,
    choices,
    ...more,
  })
  const choice = (delta: object, finish_reason: string | null = null) => ({ index: 0, delta, finish_reason })
  return {
    isStreamed,
    open: (stream, { requestId }) =>
      stream.send(chunk(requestId, [choice({ role: 'assistant', content: '' })])),
    begin: () => () => undefined,
    toJson: (record) => {
      const error = failureOf(record)
      return { ...(error && { error }), ...toChatCompletion(record, options) }
    },
    finish: (stream, record) => {
      const { requestId: id, toolCalls } = record
      const error = failureOf(record)
      const norvanta = includeRecord ? { norvanta: record } : {}
      if (error) stream.send({ error, ...norvanta })
      else {
        const { content, tool_calls: calls = [] } = replyOf(record)
        // Clients put calls together by their index.
        const tool_calls = calls.map((call, index) => ({ index, ...call }))
        stream.send(chunk(id, [choice(toolCalls ? { tool_calls } : { content })]))
        stream.send(chunk(id, [choice({}, toolCalls ? 'tool_calls' : 'stop')], norvanta))
        if (includeUsage) stream.send(chunk(id, [], { usage: usageOf(record) }))
      }
      stream.send('[DONE]')
    },
    fail: (stream, message) => stream.send(errorEnvelope(message)),
  }
}
