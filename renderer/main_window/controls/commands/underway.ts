let underway = 0

/** Counts this work among what commands do, until it settles. */
export const countUnderway = <Result>(work: Promise<Result>): Promise<Result> => {
  underway++
  const end = () => {
    underway--
  }
  work.then(end, end)
  return work
}

/** Tells whether a command of this window is being looked for or carried out. */
export const isCommandUnderway = (): boolean => underway > 0
