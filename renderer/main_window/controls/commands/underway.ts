/** What commands do now. */
export const underway = new Set<Promise<unknown>>()

/** Counts this work among what commands do, until it settles. */
export const countUnderway = <Result>(work: Promise<Result>): Promise<Result> => {
  underway.add(work)
  const end = () => {
    underway.delete(work)
  }
  work.then(end, end)
  return work
}

/** Tells whether a command of this window is being looked for or carried out. */
export const isCommandUnderway = (): boolean => underway.size > 0
