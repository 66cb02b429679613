import type { LandingWord } from './landing-word.ts'

/** A feature's step when somebody signs out. */
export interface SignOutStep {
  readonly name: string
  /** While the session still lasts, so the cloud answers. A failure doesn't hold the sign-out. */
  leave?(): Promise<LandingWord | undefined>
  /**
   * Forgets what this window holds of the account. The window loads anew a moment later; until then its features still
   * run, and would show that to whoever comes next, or store it once more.
   */
  forget(): void
}

const steps: SignOutStep[] = []

/** Steps run in the order in which they join. The result takes the step out again. */
export const joinSignOut = (...joining: SignOutStep[]): (() => void) => {
  steps.push(...joining)
  return () => {
    for (const step of joining) steps.splice(steps.indexOf(step), 1)
  }
}

/** Finishes the account's business in the cloud; gives what the person should still learn. */
export const leaveAccount = async (): Promise<LandingWord | undefined> => {
  let word: LandingWord | undefined
  for (const step of [...steps]) {
    try {
      word = (await step.leave?.()) ?? word
    } catch (error) {
      console.error(`Signing out: "${step.name}" failed`, error)
    }
  }
  return word
}

/** However a session ends, nothing of it may be left for the next one. */
export const forgetAccount = (): void => {
  for (const step of steps) {
    try {
      step.forget()
    } catch (error) {
      console.error(`Signing out: "${step.name}" was not forgotten`, error)
    }
  }
}
