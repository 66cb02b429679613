import { type RefObject, type SetStateAction, useCallback, useRef, useState } from 'react'

/** A state whose latest value can be read at once, also by code that runs before the next rendering. */
export const useStateRef = <Value>(
  initial: Value,
): [value: Value, set: (next: SetStateAction<Value>) => void, latest: RefObject<Value>] => {
  const [value, setValue] = useState(initial)
  const latest = useRef(value)
  const set = useCallback((next: SetStateAction<Value>) => {
    latest.current = next instanceof Function ? next(latest.current) : next
    setValue(() => latest.current)
  }, [])
  return [value, set, latest]
}
