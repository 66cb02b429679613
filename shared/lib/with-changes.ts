import { isRecord } from './is-record.ts'

/**
 * The record with what is to change of it, in the records inside it, too. Whatever isn't named stays as it is, and null
 * clears a field (a JSON Merge Patch, RFC 7396).
 */
export const withChanges = <Value extends object>(record: Value, changes: object): Value => {
  const result = { ...record } as Record<string, unknown>
  for (const [field, change] of Object.entries(changes)) {
    const before = result[field]
    if (change === null) delete result[field]
    else if (isRecord(change)) result[field] = withChanges(isRecord(before) ? before : {}, change)
    else if (change !== undefined) result[field] = change
  }
  return result as Value
}
