import { type MainWindow, type MessagesOf, type PanelWindow, sendToRenderer } from '#main/shell/ipc'
import type { ArgumentsOf, Channel, PayloadOf, WorkflowMessagesToWindows } from '#shared/ipc'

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

interface Windows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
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
    for (const window of [this.#windows.mainWindow, this.#windows.panelWindow])
      sendToRenderer(window, channel, ...payload)
    for (const listener of this.#observers) listener({ runId, channel, payload: payload[0] } as WorkflowEvent)
  }
}
