/** One thing that must be fast, or must never happen. */
export interface Measurement {
  /** By which it is asked for: `npm run bench -- outline`. */
  readonly name: string
  readonly about: string
  readonly unit: string
  /** The value must not be above it. */
  readonly goal: number
  run(): Result | Promise<Result>
}

export interface Result {
  readonly value: number
  /** What the same run took for something that everybody can judge: machines differ. */
  readonly baseline: string
}

export const medianOf = (values: readonly number[]): number =>
  values.toSorted((one, other) => one - other)[Math.floor(values.length / 2)] ?? Number.NaN

/** How long the work takes in the middle of many runs, in milliseconds. The first ones warm up. */
export const medianTime = async (runs: number, work: () => unknown): Promise<number> =>
  (await medianTimes(runs, work, () => {}))[0]

/** The same for two works that take turns: a machine is not equally fast all the time. */
export const medianTimes = async (
  runs: number,
  ...works: [() => unknown, () => unknown]
): Promise<[number, number]> => {
  const times: [number[], number[]] = [[], []]
  for (let run = -Math.ceil(runs / 5); run < runs; run++) {
    for (const [index, work] of works.entries()) {
      const began = performance.now()
      await work()
      if (run >= 0) times[index]?.push(performance.now() - began)
    }
  }
  return [medianOf(times[0]), medianOf(times[1])]
}
