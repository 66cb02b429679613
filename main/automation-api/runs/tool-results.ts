import type { ClientToolResult } from '#shared/automation'
import { given } from '#shared/lib'
import { asObject, asText } from './checks.ts'

/** Takes the results that a program has for its own tools. */
export const validateToolResults = (value: unknown): readonly ClientToolResult[] => {
  if (!Array.isArray(value)) throw new Error('results must be an array')
  return value.map((one: unknown, index) => {
    const entry = `results[${index}]`
    const { id, result, error } = asObject(one, entry)
    if (typeof id !== 'string' || !id) throw new Error(`${entry}.id is required`)
    return { id, ...given({ result, error: asText(error, `${entry}.error`) }) }
  })
}
