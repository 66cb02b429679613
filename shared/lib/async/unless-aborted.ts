/** Settles with the step, or with null as soon as the signal comes. The step itself goes on. */
export const unlessAborted = <Result>(signal: AbortSignal, step: Promise<Result>): Promise<Result | null> =>
  Promise.race([
    step,
    new Promise<null>((resolve) => {
      if (signal.aborted) resolve(null)
      signal.addEventListener('abort', () => resolve(null), { once: true })
    }),
  ])
