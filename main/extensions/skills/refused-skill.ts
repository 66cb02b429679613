import type { SkillImportProblem } from '#shared/extensions'

/** A skill is refused for something that the person can mend. */
export class RefusedSkillError extends Error {
  readonly problem: SkillImportProblem

  constructor(problem: SkillImportProblem, message: string, options?: ErrorOptions) {
    super(message, options)
    this.problem = problem
  }
}
