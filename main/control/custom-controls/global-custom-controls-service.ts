import type { InputOrder } from '#main/control/output'
import { createLogger } from '#main/node'
import {
  type CommandWindow,
  type MainWindow,
  type MessagesOf,
  onIpcEvent,
  type PanelWindow,
  sendToRenderer,
  tellWindows,
} from '#main/shell/ipc'
import type { DeviceControlOverrides } from '#shared/cloud'
import {
  LocalDeviceControlIds,
  mainWindowControls,
  mainWindowValueControls,
  panelControls,
  panelValueControls,
  programControls,
  quietPanelControls,
} from '#shared/commands'
import type { AppInterfaceControlOverride } from '#shared/devices'
import { publish } from '#shared/events/main'
import type { ArgumentsOf, Channel } from '#shared/ipc'
import type { Outputs } from '#shared/outputs'

interface ControlWindows {
  readonly mainWindow: MainWindow | null
  readonly panelWindow: PanelWindow | null
  readonly commandWindow: CommandWindow | null
  whenPanelListens(act: () => void): void
}

const logger = createLogger('[GlobalCustomControls]:')

const isOneOf = <Id extends string>(ids: readonly Id[], id: string): id is Id =>
  (ids as readonly string[]).includes(id)

/** Brings a control that was fired to whoever carries it out, wherever it was fired. */
export class GlobalCustomControlsService implements Pick<Outputs, 'sendCustomCommandEvent'> {
  readonly #windows: ControlWindows
  readonly #settings: { getLocalSettings(): { readonly disableRemoteWorkflows: boolean } }
  readonly #order: Pick<InputOrder, 'runAside' | 'runPress'>
  readonly #handlers = new Map<string, (value: string) => unknown>()
  /** Called when the panel has pressed what was asked for by its name, or has found nothing. */
  #endPress: () => void = () => {}

  constructor(
    windows: ControlWindows,
    settings: { getLocalSettings(): { readonly disableRemoteWorkflows: boolean } },
    order: Pick<InputOrder, 'runAside' | 'runPress'>,
  ) {
    this.#windows = windows
    this.#settings = settings
    this.#order = order
    onIpcEvent('accessibility-press-over', () => this.#endPress())
  }

  /**
   * From here on the main process carries this control out itself, and tells of its success. The value is
   * what was said after it, or empty.
   */
  handle(controlId: string, handler: (value: string) => unknown): void {
    this.#handlers.set(controlId, handler)
  }

  sendCustomCommandEvent(controlId: string, label: string, isRemote = false, value = ''): void {
    const fire = () => this.#fire(controlId, label, isRemote, value)
    // A button may send away what is still being typed there.
    if (controlId === LocalDeviceControlIds.NorvantaClickByName && value)
      void this.#order.runPress(() => {
        const isOver = new Promise<void>((resolve) => {
          this.#endPress = resolve
        })
        fire()
        return isOver
      })
    else if (programControls.includes(controlId))
      void this.#order.runAside(async () => {
        fire()
        return true
      })
    else fire()
  }

  #fire(controlId: string, label: string, isRemote: boolean, value: string): void {
    const { mainWindow, commandWindow } = this.#windows
    const handler = this.#handlers.get(controlId)
    if (!controlId) return
    if (isRemote && this.#isRefused(controlId))
      logger.info('Ignoring remote workflow start — remote workflows disabled.')
    else if (handler) handler(value)
    else if (isOneOf(panelValueControls, controlId)) {
      if (value) this.#tellPanel(controlId, value)
    } else if (isOneOf(mainWindowValueControls, controlId)) {
      if (value) sendToRenderer(mainWindow, controlId, value)
    } else if (isOneOf(quietPanelControls, controlId)) this.#tellPanel(controlId)
    else {
      if (!isRemote) publish('commandRan', { command: controlId, output: label })
      sendToRenderer(commandWindow, 'control-event', { command: controlId, output: label })
      if (isOneOf(panelControls, controlId)) this.#tellPanel(controlId)
      else if (isOneOf(mainWindowControls, controlId)) sendToRenderer(mainWindow, controlId)
    }
  }

  /** Another device may ask for something as soon as this computer has started. */
  #tellPanel<Name extends Channel<MessagesOf<PanelWindow>>>(
    ...message: [Name, ...ArgumentsOf<MessagesOf<PanelWindow>, Name>]
  ): void {
    this.#windows.whenPanelListens(() => sendToRenderer(this.#windows.panelWindow, ...message))
  }

  /** The phrases of controls were changed on another device. */
  updateAppInterfaceControls(controls: readonly AppInterfaceControlOverride[]): void {
    tellWindows(this.#windows, 'hub-global-controls-updated', controls)
  }
  updateDeviceCustomControls(controls: DeviceControlOverrides): void {
    tellWindows(this.#windows, 'hub-device-controls-updated', controls)
  }

  /** With a goal this control starts a workflow, as the hub's own event for that does. */
  #isRefused(controlId: string): boolean {
    return controlId === 'norvanta-automate' && this.#settings.getLocalSettings().disableRemoteWorkflows
  }
}
