import { isRecord } from '#shared/lib'

/** Longer texts and lists the model server can't count. */
const MOST_COUNTED = 500
const counts = ['minLength', 'maxLength', 'minItems', 'maxItems']

const isTooHard = (rule: string, value: unknown): boolean =>
  (rule === 'pattern' && typeof value === 'string' && !/^\^.*\$$/s.test(value)) ||
  (counts.includes(rule) && Number(value) > MOST_COUNTED)

/**
 * A schema without those rules that the model server can't turn into its own: with one of them it would refuse every
 * request of the run. The tool's own server checks them anyway.
 */
export const withPlainRules = (
  schema: Readonly<Record<string, unknown>>,
): Readonly<Record<string, unknown>> => {
  const plain = (value: unknown): unknown => {
    if (Array.isArray(value)) return value.map(plain)
    if (!isRecord(value)) return value
    const rules = Object.entries(value).filter(([rule, limit]) => !isTooHard(rule, limit))
    return Object.fromEntries(rules.map(([rule, limit]) => [rule, plain(limit)]))
  }
  return plain(schema) as Readonly<Record<string, unknown>>
}
