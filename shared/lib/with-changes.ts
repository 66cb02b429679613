import { isEqual } from 'es-toolkit'
import { isRecord } from './is-record.ts'

type Fields = Record<string, unknown>

interface Change<Value> {
  readonly from: Value
  readonly to: Value
}

/**
 * The newest version of a record with what somebody has changed of the version that they knew. Whatever they left
 * alone is as new as it was, in the records inside it, too.
 */
export const withChanges = <Value extends object>(newest: Value, { from, to }: Change<Value>): Value => {
  const [result, known, wanted] = [{ ...newest }, from, to] as [Fields, Fields, Fields]
  for (const field of Object.keys({ ...known, ...wanted })) {
    const [before, after, now] = [known[field], wanted[field], result[field]]
    if (isEqual(before, after)) continue
    if (after === undefined) delete result[field]
    else if (isRecord(before) && isRecord(after) && isRecord(now))
      result[field] = withChanges(now, { from: before, to: after })
    else result[field] = after
  }
  return result as Value
}
