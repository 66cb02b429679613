import { ApiResult, type ResultError } from './api-result.ts'

/** Why the cloud refused a request, from whichever form its answer has. */
export const refusalOf = (body: unknown): ApiResult<never> =>
  // Without a message that a person could read the refusal still has to say something.
  ApiResult.Invalid(firstMessageOf(decoded(body)) ?? ApiResult.Unexpected().errors[0] ?? '')

const firstMessageOf = (body: unknown): ResultError | null => {
  if (Array.isArray(body)) return messageOf(body[0])
  if (typeof body !== 'object' || body === null) return null
  const [first] = Object.values(body)
  if (first !== null && first !== undefined) return messageOf(first)
  const responses = (body as Record<string, unknown>)['Responses[0].Content']
  return Array.isArray(responses) ? messageOf(responses[0]) : null
}

const messageOf = (value: unknown): ResultError | null => {
  if (typeof value === 'string' && value !== '') return value
  if (typeof value === 'number' || typeof value === 'boolean') return String(value)
  if (Array.isArray(value) && value.length > 0 && value.every((entry) => typeof entry === 'string'))
    return value
  return null
}

/** A call for a file gets its refusal as bytes too. */
const decoded = (body: unknown): unknown => {
  if (!(body instanceof ArrayBuffer || body instanceof Uint8Array)) return body
  try {
    return JSON.parse(new TextDecoder().decode(body))
  } catch {
    return null
  }
}
