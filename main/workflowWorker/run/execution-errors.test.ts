import { expect, test } from 'vitest'
import { mapWorkflowExecutionError } from './execution-errors.ts'

const details = (error: object) => `llama-server responded 400: ${JSON.stringify({ error })}`
const tooLarge = 'This request is too large for the model context'
const again = 'Please try again with less input context.'

test.each([
  [
    'request (9000 tokens) exceeds the available context size (8192 tokens), try increasing it',
    'CONTEXT_LIMIT_EXCEEDED',
    `${tooLarge} (9000 tokens requested, 8192 tokens available). ${again}`,
  ],
  [
    details({ type: 'exceed_context_size_error', n_prompt_tokens: 12_000, n_ctx: 8192 }),
    'CONTEXT_LIMIT_EXCEEDED',
    `${tooLarge} (12000 tokens requested, 8192 tokens available). ${again}`,
  ],
  [details({ type: 'exceed_context_size_error' }), 'CONTEXT_LIMIT_EXCEEDED', `${tooLarge}. ${again}`],
  ['exceed_context_size_error {broken', 'CONTEXT_LIMIT_EXCEEDED', `${tooLarge}. ${again}`],
  ['fetch failed', 'SERVER_LOST', 'fetch failed'],
  ['Something else', 'EXECUTION_FAILED', 'Something else'],
])('%s is told as %s', (message, errorCode, told) => {
  expect(mapWorkflowExecutionError(message)).toEqual({ errorCode, message: told })
})

test('a message that only mentions the context size is no refusal', () => {
  const message = details({ type: 'other', message: 'Bad request', hint: 'available context size' })
  expect(mapWorkflowExecutionError(message).errorCode).toBe('EXECUTION_FAILED')
})
