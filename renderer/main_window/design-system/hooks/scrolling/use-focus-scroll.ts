import { useCallback, useEffect, useState } from 'react'
import { useReducedMotion } from '../use-reduced-motion.ts'

/**
 * Keeps the focus on an element and the element in sight, anew with every change of a dependency, as long as
 * one of the conditions holds or there are none. The result does it once more.
 */
export const useFocusScroll = (
  id: string,
  dependencies: readonly unknown[] = [],
  conditions: readonly unknown[] = [],
): (() => void) => {
  const isReduced = useReducedMotion()
  const [repeats, setRepeats] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller says what it depends on
  useEffect(() => {
    const element = document.getElementById(id)
    if (!element || (conditions.length > 0 && !conditions.some(Boolean))) return
    element.focus({ preventScroll: true })
    element.scrollIntoView({ behavior: isReduced ? 'instant' : 'smooth' })
  }, [id, isReduced, repeats, ...dependencies])
  return useCallback(() => setRepeats((count) => count + 1), [])
}
