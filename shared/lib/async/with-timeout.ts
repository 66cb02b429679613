/** Settles as the step does, or fails with "timeout" when that takes too long. The step itself goes on. */
export const withTimeout = <Result>(step: Promise<Result>, limitMs = 5000): Promise<Result> => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('timeout')), limitMs)
  })
  return Promise.race([step, limit]).finally(() => clearTimeout(timer))
}
