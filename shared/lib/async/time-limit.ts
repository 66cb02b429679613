/**
 * A signal that comes after this time. `AbortSignal.timeout` alone may never do so: Node forgets it when nothing but
 * `AbortSignal.any` refers to it, unless somebody listens.
 */
export const timeLimit = (limitMs: number): AbortSignal => {
  const signal = AbortSignal.timeout(limitMs)
  signal.addEventListener('abort', () => undefined)
  return signal
}
