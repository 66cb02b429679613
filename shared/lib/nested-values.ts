import { unsafeNames } from './unsafe-names.ts'

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null

/** What stands at a path such as "globalShortcuts.togglePanel"; nothing where a step leads nowhere. */
export const getValueAtPath = (record: unknown, path: string): unknown => {
  if (!path) return undefined
  return path
    .split('.')
    .reduce<unknown>(
      (value, name) => (isRecord(value) && Object.hasOwn(value, name) ? value[name] : undefined),
      record,
    )
}

/** Writes into the record itself, and makes the records on the way that are missing. */
export const setNestedValue = (
  record: object | null | undefined,
  keys: readonly string[],
  value: unknown,
): void => {
  const last = keys.at(-1)
  if (!record || last === undefined || keys.some((key) => unsafeNames.includes(key))) return
  let place = record as Record<string, unknown>
  for (const key of keys.slice(0, -1)) {
    place[key] ??= {}
    const next = place[key]
    if (!isRecord(next)) return
    place = next
  }
  place[last] = value
}
