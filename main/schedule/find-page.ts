import type {
  ScheduledTask,
  ScheduledTaskFilter,
  ScheduledTaskPage,
  ScheduledTaskQuery,
} from '#shared/schedule'

const filters: Readonly<Partial<Record<ScheduledTaskFilter, (task: ScheduledTask) => boolean>>> = {
  enabled: ({ enabled }) => enabled,
  paused: ({ enabled }) => !enabled,
  missed: ({ pendingMissed }) => pendingMissed !== null,
}

/** First what waits for the person, then what comes next. */
const inOrder = (one: ScheduledTask, other: ScheduledTask): number =>
  Number(other.pendingMissed !== null) - Number(one.pendingMissed !== null) ||
  (one.nextRunAt ?? Number.MAX_VALUE) - (other.nextRunAt ?? Number.MAX_VALUE) ||
  other.updatedAt - one.updatedAt

export const findPage = (
  tasks: readonly ScheduledTask[],
  { query = '', filter = 'all', limit, ...rest }: ScheduledTaskQuery,
): ScheduledTaskPage => {
  const words = query.trim().toLowerCase()
  const found = tasks
    .filter(filters[filter] ?? (() => true))
    .filter(({ name, input }) => [name, input.goal].some((text) => text.toLowerCase().includes(words)))
    .sort(inOrder)
  const offset = Math.max(0, rest.offset)
  return { items: found.slice(offset, offset + Math.max(0, limit)), total: found.length, offset, limit }
}
