import { isRecord } from '#shared/lib'

/** Checks of what other programs send. Each names the field, so that whoever wrote it finds the mistake. */

const isTexts = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((one) => typeof one === 'string')

export const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')

/** Missing and null mean the same. */
export const isMissing = (value: unknown): value is undefined | null => value === undefined || value === null

export const asObject = (value: unknown, field: string, what = 'an object'): Record<string, unknown> => {
  if (!isRecord(value) || Array.isArray(value)) throw new Error(`${field} must be ${what}`)
  return value
}

/** Checks a list before anybody looks at its entries. */
export const asList = (value: unknown, field: string, most: number, what: string): readonly unknown[] => {
  if (!Array.isArray(value)) throw new Error(`${field} must be an array`)
  if (value.length > most) throw new Error(`${field} must contain ${most} ${what} or fewer`)
  return value
}

export const asTexts = (value: unknown, field: string, what = 'strings'): readonly string[] | undefined => {
  if (value === undefined) return undefined
  if (!isTexts(value)) throw new Error(`${field} must be an array of ${what}`)
  return value
}

export const asText = (value: unknown, field: string): string | undefined => {
  if (value !== undefined && typeof value !== 'string') throw new Error(`${field} must be a string`)
  return value
}

export const asFlag = (value: unknown, field: string): boolean | undefined => {
  if (value !== undefined && typeof value !== 'boolean') throw new Error(`${field} must be a boolean`)
  return value
}

export const asNumber = (
  value: unknown,
  field: string,
  [least, most]: readonly [number, number],
): number | undefined => {
  if (isMissing(value)) return undefined
  if (typeof value !== 'number' || !(value >= least && value <= most))
    throw new Error(`${field} must be a number between ${least} and ${most}`)
  return value
}

export const asTextRecord = (value: unknown, field: string): Record<string, string> | undefined => {
  if (value === undefined) return undefined
  const texts = asObject(value, field, 'an object of string values')
  for (const [key, text] of Object.entries(texts))
    if (typeof text !== 'string') throw new Error(`${field}.${key} must be a string`)
  return texts as Record<string, string>
}
