/** Wraps a task so that callers who come while it runs share that run instead of starting another. */
export const sharedPromise = <Result>(task: () => Promise<Result>): (() => Promise<Result>) => {
  let running: Promise<Result> | null = null
  return () => {
    running ??= task().finally(() => {
      running = null
    })
    return running
  }
}
