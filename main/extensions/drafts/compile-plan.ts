import { compileRecordedSteps, type PlanSegment, planSegments, type RecordedStep } from '#shared/recorder'
import type { TaughtStep } from './taught-session.ts'

/** The steps as calls of the assistant's own tools; null when none of them can be repeated that way. */
export const compilePlan = (steps: readonly TaughtStep[]): readonly PlanSegment[] | null => {
  // Steps of a run look alike but tell other things: of those nothing is compiled.
  const plan = planSegments(compileRecordedSteps(steps as readonly RecordedStep[]))
  return plan.some((segment) => 'calls' in segment) ? plan : null
}
