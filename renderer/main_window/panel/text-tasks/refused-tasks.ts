import type { TextTaskType } from '#shared/text-tasks'

interface RefusedTask {
  readonly type: TextTaskType
  readonly instruction: string
}
type Listener = (task: RefusedTask) => void

const listeners = new Set<Listener>()

/** Tells of texts that a command asked for while nothing may be written; the result ends it. */
export const onRefusedTask = (listener: Listener): (() => void) => {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

export const tellRefused = (task: RefusedTask): void => {
  for (const listener of [...listeners]) listener(task)
}
