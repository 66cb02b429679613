import type { ScheduledTask, ScheduleSpec } from './records.ts'
import { nextOccurrence } from './times.ts'

/** A run of a schedule that comes close to one of another task. */
export interface ScheduleOverlap {
  readonly taskId: string
  readonly taskName: string
  /** When the schedule that was looked at runs. */
  readonly at: number
}

/** Runs no further apart than this get in each other's way. */
const SCHEDULE_OVERLAP_TOLERANCE_MS = 5 * 60_000
const HORIZON_MS = 60 * 24 * 60 * 60_000
/** More runs than these aren't looked at. */
const MOST_RUNS = 60

export const findScheduleOverlap = (
  schedule: ScheduleSpec,
  tasks: readonly Pick<ScheduledTask, 'id' | 'name' | 'enabled' | 'schedule'>[],
  now: number,
  tolerance = SCHEDULE_OVERLAP_TOLERANCE_MS,
): ScheduleOverlap | null => {
  const enabled = tasks.filter((task) => task.enabled)
  let at = enabled.length > 0 ? nextOccurrence(schedule, now, true) : null
  for (let count = 0; count < MOST_RUNS && at !== null && at <= now + HORIZON_MS; count++) {
    for (const { id, name, schedule: other } of enabled) {
      const near = nextOccurrence(other, at - tolerance, true)
      if (near !== null && near <= at + tolerance) return { taskId: id, taskName: name, at }
    }
    at = nextOccurrence(schedule, at)
  }
  return null
}
