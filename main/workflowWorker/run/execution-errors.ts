import { isNetworkError } from '#shared/models'
import type { WorkflowErrorCode } from '#shared/workflow'
import { asObject } from '../model/index.ts'

interface ContextLimit {
  readonly requestedTokens?: number
  readonly availableTokens?: number
}

const asNumber = (value: unknown): number | undefined => (typeof value === 'number' ? value : undefined)

/** What the server says when a request is longer than it can hold; null for any other failure. */
const detectContextLimit = (message: string): ContextLimit | null => {
  const told = /request \((\d+) tokens\) exceeds the available context size \((\d+) tokens\)/i.exec(message)
  if (told) return { requestedTokens: Number(told[1]), availableTokens: Number(told[2]) }
  const isNamed = (text: string) => /available context size/i.test(text)
  if (!message.includes('exceed_context_size_error') && !isNamed(message)) return null
  const at = message.indexOf('{')
  if (at < 0) return {}
  let answer: unknown
  try {
    answer = JSON.parse(message.slice(at))
  } catch {
    return {}
  }
  const error = asObject(asObject(answer)?.error) ?? {}
  if (error.type !== 'exceed_context_size_error' && !isNamed(String(error.message ?? ''))) return null
  return { requestedTokens: asNumber(error.n_prompt_tokens), availableTokens: asNumber(error.n_ctx) }
}

export const isContextLimitError = (error: unknown): boolean =>
  error instanceof Error && detectContextLimit(error.message) !== null

/** Why a run failed, as the panel takes it. */
export const mapWorkflowExecutionError = (
  message: string,
): { readonly errorCode: WorkflowErrorCode; readonly message: string } => {
  const limit = detectContextLimit(message)
  if (limit) {
    const { requestedTokens: requested, availableTokens: available } = limit
    const details =
      requested !== undefined && available !== undefined
        ? ` (${requested} tokens requested, ${available} tokens available)`
        : ''
    return {
      errorCode: 'CONTEXT_LIMIT_EXCEEDED',
      message: `This request is too large for the model context${details}. Please try again with less input context.`,
    }
  }
  return { errorCode: isNetworkError(message) ? 'SERVER_LOST' : 'EXECUTION_FAILED', message }
}
