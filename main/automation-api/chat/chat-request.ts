import type { AgentMode } from '#shared/automation'
import { isRecord } from '#shared/lib'
import { checkSampling, validateClientToolDefinitions, validateResponseFormat } from '../runs/index.ts'
import type { ChatOptions } from './chat-format.ts'

type Body = Readonly<Record<string, unknown>>

/** Names under which clients know the whole assistant, and the model alone. */
export const modelIds: Readonly<Record<AgentMode, string>> = {
  assistant: 'norvanta-agent',
  model: 'norvanta-model',
}

const thinkingLevels: Readonly<Record<string, string>> = {
  minimal: 'low',
  low: 'low',
  medium: 'medium',
  high: 'high',
}

export const chatOptionsOf = (
  { stream, stream_options: streamOptions, norvanta }: Body,
  mode: AgentMode,
): ChatOptions => ({
  stream: stream === true,
  includeUsage: isRecord(streamOptions) && streamOptions.include_usage === true,
  modelId: modelIds[mode],
  includeRecord: mode === 'assistant' || (isRecord(norvanta) && norvanta.include !== undefined),
})

const modeOf = ({ model = modelIds.assistant }: Body): AgentMode => {
  const mode = (['assistant', 'model'] as const).find((one) => modelIds[one] === model)
  if (mode) return mode
  throw new Error(`model must be "${modelIds.assistant}" or "${modelIds.model}"`)
}

const clientToolsOf = ({ tools }: Body) =>
  Array.isArray(tools)
    ? tools.flatMap((tool: unknown) => {
        const { type = 'function', function: described } = isRecord(tool) ? tool : {}
        return type === 'function' && isRecord(described) ? [described] : []
      })
    : undefined

/**
 * A chat request as one of the API's own. What only this API knows stands in `norvanta`. Everything that has another
 * name there is checked here, so that a program reads of fields that it has sent.
 */
export const readChatRequest = (value: unknown) => {
  const body = isRecord(value) ? value : {}
  const mode = modeOf(body)
  const { messages, norvanta, temperature, top_p: topP, max_tokens, max_completion_tokens } = body
  const thinkingLevel = thinkingLevels[String(body.reasoning_effort)]
  return {
    wish: {
      ...(isRecord(norvanta) && norvanta),
      mode,
      messages: messages ?? null,
      clientTools: validateClientToolDefinitions(clientToolsOf(body), 'tools', '.function'),
      responseFormat: validateResponseFormat(body.response_format),
      sampling: checkSampling(
        { temperature, topP, maxTokens: max_completion_tokens ?? max_tokens },
        {
          temperature: 'temperature',
          topP: 'top_p',
          maxTokens: (max_completion_tokens ?? null) === null ? 'max_tokens' : 'max_completion_tokens',
        },
      ),
      ...(thinkingLevel && { thinkingLevel }),
    },
    options: chatOptionsOf(body, mode),
  }
}
