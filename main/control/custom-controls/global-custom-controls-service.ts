import type { BrowserWindow } from 'electron'
import { sendToRenderer } from '#main/shell/ipc'
import { mainWindowControls, panelControls, panelValueControls, quietPanelControls } from '#shared/commands'
import type { Outputs } from '#shared/outputs'

interface ControlWindows {
  readonly mainWindow: BrowserWindow | null
  readonly panelWindow: BrowserWindow | null
  readonly commandWindow: BrowserWindow | null
}

const isOneOf = <Id extends string>(ids: readonly Id[], id: string): id is Id =>
  (ids as readonly string[]).includes(id)

/** Brings a control that was fired to whoever carries it out, wherever it was fired. */
export class GlobalCustomControlsService implements Pick<Outputs, 'sendCustomCommandEvent'> {
  readonly #windows: ControlWindows
  readonly #handlers = new Map<string, (value: string) => unknown>()

  constructor(windows: ControlWindows) {
    this.#windows = windows
  }

  /**
   * From here on the main process carries this control out itself, and tells of its success. The value is
   * what was said after it, or empty.
   */
  handle(controlId: string, handler: (value: string) => unknown): void {
    this.#handlers.set(controlId, handler)
  }

  sendCustomCommandEvent(controlId: string, command: string, _isRemote = false, value = ''): void {
    const { mainWindow, panelWindow, commandWindow } = this.#windows
    const handler = this.#handlers.get(controlId)
    if (!controlId) return
    if (handler) handler(value)
    else if (isOneOf(panelValueControls, controlId)) {
      if (value) sendToRenderer(panelWindow, controlId, value)
    } else if (controlId === 'norvanta-change-profile') {
      if (value) sendToRenderer(mainWindow, controlId, value)
    } else if (isOneOf(quietPanelControls, controlId)) sendToRenderer(panelWindow, controlId)
    else {
      sendToRenderer(commandWindow, 'control-event', { command: controlId, output: command })
      if (isOneOf(panelControls, controlId)) sendToRenderer(panelWindow, controlId)
      else if (isOneOf(mainWindowControls, controlId)) sendToRenderer(mainWindow, controlId)
    }
  }
}
