export interface SerialQueue {
  /** Starts the task when all earlier ones have settled; settles as the task does. */
  run<Result>(task: () => Promise<Result>): Promise<Result>
}

/** Runs tasks one after another. A failure reaches the caller of its own task only. */
export const initializeQueue = (): SerialQueue => {
  let last: Promise<unknown> = Promise.resolve()
  return {
    run(task) {
      const result = last.then(task)
      last = result.catch(() => {})
      return result
    },
  }
}
