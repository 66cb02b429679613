/** Something that a command asked for, and that never began. */
interface RefusedTask {
  /** The control that the command fired. */
  readonly commandId: string
  readonly instruction: string
  /** Null when people know why: they said no themselves, or a message tells. */
  readonly reason: string | null
}
type Listener = (task: RefusedTask) => void

const listeners = new Set<Listener>()

/** Whoever wrote the command gets their words back; the result ends it. */
export const onRefusedTask = (listener: Listener): (() => void) => {
  listeners.add(listener)
  return () => {
    listeners.delete(listener)
  }
}

export const tellRefused = (task: RefusedTask): void => {
  for (const listener of [...listeners]) listener(task)
}
