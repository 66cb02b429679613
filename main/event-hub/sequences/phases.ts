import { withTimeout } from '#shared/lib'

/** One service's part in a sequence, with the words that tell of its failure. */
type Step<Args extends readonly unknown[]> = readonly [failure: string, run: (...args: Args) => unknown]

/** A sequence that cuts across the services. Its phases run in their order. */
export type Phases<Args extends readonly unknown[]> = Readonly<Record<string, readonly Step<Args>[]>>

export type TellFailure = (failure: string, reason: unknown) => void

/** Longest wait for a step, which then goes on by itself: one that hangs must not keep a person waiting. */
const STEP_LIMIT_MS = 10_000

/**
 * Takes all steps of a phase at once and waits for them before the next phase. A failure is told and
 * passed over.
 */
export const runPhases = async <Args extends readonly unknown[]>(
  phases: Phases<Args>,
  tellFailure: TellFailure,
  ...args: Args
): Promise<void> => {
  for (const steps of Object.values(phases)) await Promise.all(startSteps(steps, tellFailure, args))
}

/** Starts every step in order and waits for none. */
export const startPhases = <Args extends readonly unknown[]>(
  phases: Phases<Args>,
  tellFailure: TellFailure,
  ...args: Args
): void => {
  for (const steps of Object.values(phases)) void startSteps(steps, tellFailure, args)
}

const startSteps = <Args extends readonly unknown[]>(
  steps: readonly Step<Args>[],
  tellFailure: TellFailure,
  args: Args,
): Promise<void>[] =>
  steps.map(async ([failure, run]) => {
    try {
      await withTimeout(Promise.resolve(run(...args)), STEP_LIMIT_MS)
    } catch (error) {
      tellFailure(failure, error)
    }
  })
