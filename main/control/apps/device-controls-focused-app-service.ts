import type { BrowserWindow } from 'electron'
import { createLogger } from '#main/node'
import { sendToRenderer } from '#main/shell/ipc'
import { LocalDeviceControlIds } from '#shared/commands'
import { type Clock, systemClock, wait } from '#shared/lib'
import type { Outputs } from '#shared/outputs'
import { type AppWindows, sendCommandResult } from './control-results.ts'

const logger = createLogger('[DeviceControlsService]:')

interface FocusedAppAction {
  readonly commandId: string
  readonly keys: Readonly<Partial<Record<NodeJS.Platform, readonly string[]>>>
  readonly onOwnWindow: (window: BrowserWindow, windows: AppWindows | null) => void
  readonly failure: string
  readonly logPrefix: string
}

const minimize: FocusedAppAction = {
  commandId: LocalDeviceControlIds.NorvantaMinimizeApp,
  keys: { win32: ['windows', 'down'], darwin: ['cmd', 'm'] },
  onOwnWindow: (window) => window.minimize(),
  failure: 'No minimize keys or norvanta windows found',
  logPrefix: 'Minimize App error:',
}
const maximize: FocusedAppAction = {
  commandId: LocalDeviceControlIds.NorvantaMaximizeApp,
  keys: { win32: ['windows', 'up'], darwin: ['fn', 'control', 'f'] },
  onOwnWindow: (window) => window.maximize(),
  failure: 'No maximize keys or norvanta windows found',
  logPrefix: 'Maximize App error:',
}
const close: FocusedAppAction = {
  commandId: LocalDeviceControlIds.NorvantaCloseFocusedApp,
  keys: { win32: ['alt', 'f4'], darwin: ['cmd', 'q'] },
  onOwnWindow: (window, windows) => {
    // Norvanta ends with its panel, and nobody could bring it back by voice.
    if (window === windows?.panelWindow) sendToRenderer(windows.panelWindow, 'norvanta-close-panel')
    else window.close()
  },
  failure: 'No close keys or norvanta windows found',
  logPrefix: 'Close App error:',
}

/** The program needs a moment to follow its keys. */
const FOLLOW_MS = 200

/** Minimises, maximises and closes the program in front, by the keys that do it in its system. */
export class DeviceControlsFocusedAppService {
  readonly #outputs: Pick<Outputs, 'pressKeysAsync'>
  readonly #windows: AppWindows | null
  readonly #platform: NodeJS.Platform
  readonly #clock: Clock

  constructor(
    outputs: Pick<Outputs, 'pressKeysAsync'>,
    windows: AppWindows | null,
    platform: NodeJS.Platform,
    clock = systemClock,
  ) {
    this.#outputs = outputs
    this.#windows = windows
    this.#platform = platform
    this.#clock = clock
  }

  minimizeApp(): Promise<void> {
    return this.#act(minimize)
  }
  maximizeApp(): Promise<void> {
    return this.#act(maximize)
  }
  closeFocusedApp(): Promise<void> {
    return this.#act(close)
  }

  async #act({ commandId, keys, onOwnWindow, failure, logPrefix }: FocusedAppAction): Promise<void> {
    try {
      const ownWindow = this.#norvantaFocusedWindow
      const chord = keys[this.#platform]
      if (ownWindow) onOwnWindow(ownWindow, this.#windows)
      else if (!chord) throw new Error(failure)
      else {
        if (!(await this.#outputs.pressKeysAsync(chord, 0, false)))
          throw new Error('The keys could not be pressed')
        await wait(this.#clock, FOLLOW_MS)
      }
      sendCommandResult(this.#windows, { state: 'success', commandId })
    } catch (error) {
      logger.error(logPrefix, error)
      sendCommandResult(this.#windows, { state: 'error', commandId })
    }
  }

  get #norvantaFocusedWindow(): BrowserWindow | null {
    const own = [this.#windows?.mainWindow, this.#windows?.panelWindow, this.#windows?.browserWindow]
    return own.find((window) => window && !window.isDestroyed() && window.isFocused()) ?? null
  }
}
