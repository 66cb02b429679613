import { createLogger } from '#main/node'
import { type MainWindow, type MessagesOf, type PanelWindow, tellWindows } from '#main/shell/ipc'
import type { ClientToolCall } from '#shared/automation'
import type { ArgumentsOf, Channel, PayloadOf, WorkflowMessagesToWindows } from '#shared/ipc'

const logger = createLogger('[RunEvents]:')

/** The same that the windows hear, with the run that it is about: questions have an id of their own. */
export type WorkflowEvent = {
  readonly [Name in keyof WorkflowMessagesToWindows]: {
    readonly channel: Name
    readonly runId: string
    readonly payload: PayloadOf<WorkflowMessagesToWindows, Name>
  }
}[keyof WorkflowMessagesToWindows]

type BothWindows = MessagesOf<MainWindow | PanelWindow>

export type TellOfRun = <Name extends Channel<WorkflowMessagesToWindows>>(
  runId: string,
  channel: Name,
  ...payload: ArgumentsOf<BothWindows, Name>
) => void

/** Whoever asked for a run and isn't a window. */
export interface RunFollower {
  onEvent(event: WorkflowEvent): void
  /** The assistant calls a tool of theirs, and waits for its result. */
  onToolCalls(calls: readonly ClientToolCall[]): void
}

interface Windows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
}

/** A run mustn't stand still because somebody who only listens has failed. */
const tellListener = (listener: (event: WorkflowEvent) => void, event: WorkflowEvent): void => {
  try {
    listener(event)
  } catch (error) {
    logger.error('Somebody could not follow a run:', error)
  }
}

/** Tells both windows how a run goes, and whoever else follows it in this process. */
export class WorkflowEvents {
  readonly #windows: Windows
  readonly #observers = new Set<(event: WorkflowEvent) => void>()

  constructor(windows: Windows) {
    this.#windows = windows
  }

  /** Returns the function that ends it. */
  observe(listener: (event: WorkflowEvent) => void): () => void {
    this.#observers.add(listener)
    return () => this.#observers.delete(listener)
  }

  readonly tell: TellOfRun = (runId, channel, ...payload) => {
    tellWindows(this.#windows, channel, ...payload)
    const event = { runId, channel, payload: payload[0] } as WorkflowEvent
    for (const listener of this.#observers) tellListener(listener, event)
  }

  /** Tells of one run whoever asked for it, and the others only if they are shown it. */
  tellerFor(isShown: boolean, follower: RunFollower | undefined): TellOfRun {
    return (runId, channel, ...payload) => {
      if (isShown) this.tell(runId, channel, ...payload)
      if (!follower) return
      const event = { runId, channel, payload: payload[0] } as WorkflowEvent
      tellListener((told) => follower.onEvent(told), event)
    }
  }
}
