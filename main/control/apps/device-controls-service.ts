import { shell } from 'electron'
import { createLogger, loadNativeAccessibility, runTool } from '#main/node'
import { isWebAddress } from '#shared/lib'
import type { Outputs } from '#shared/outputs'
import type { AppWindows } from './control-results.ts'
import { DeviceControlsFocusedAppService } from './device-controls-focused-app-service.ts'
import { DeviceControlsSystemService } from './device-controls-system-service.ts'
import { launchProgram } from './launch-program.ts'
import { MacApps } from './mac-apps.ts'
import type { AppSystem } from './system.ts'
import { WindowsApps } from './windows-apps.ts'

const logger = createLogger('[DeviceControlsService]:')

/** A program whose window is only found late must not be started a second time. */
const WINDOW_TIMEOUT_MS = 10_000

interface AppOutputs extends Pick<Outputs, 'pressKeysAsync'> {
  focusAppWindowAsync(appName: string, timeoutMs: number): Promise<boolean>
  hasAppWindowAsync(appName: string): Promise<boolean>
}

const systemOf = (platform: NodeJS.Platform, outputs: AppOutputs): AppSystem | null => {
  if (platform === 'darwin') return new MacApps(runTool)
  if (platform !== 'win32') return null
  return new WindowsApps({
    loadNative: () =>
      loadNativeAccessibility(
        async () => (await import('#main/node/windows')).programOperations,
        (error) => logger.warn('Programs are unknown:', error),
      ),
    focusAppWindow: (name) => outputs.focusAppWindowAsync(name, WINDOW_TIMEOUT_MS),
    hasAppWindow: (name) => outputs.hasAppWindowAsync(name),
    launch: launchProgram,
  })
}

/** Programs on this computer: opened, closed and put aside by command. Its results are told to people. */
export class DeviceControlsService {
  readonly #system: DeviceControlsSystemService
  readonly #focusedApp: DeviceControlsFocusedAppService

  constructor(outputs: AppOutputs, platform: NodeJS.Platform, windows: AppWindows | null = null) {
    this.#system = new DeviceControlsSystemService(systemOf(platform, outputs), windows)
    this.#focusedApp = new DeviceControlsFocusedAppService(outputs, windows, platform)
  }

  loadInstalledAppNames = () => this.#system.loadInstalledAppNames()
  sendInstalledAppNames = () => this.#system.sendInstalledAppNames()
  isInstalledAppName = (name: string) => this.#system.isInstalledAppName(name)
  openApp = (...opening: Parameters<DeviceControlsSystemService['openApp']>) =>
    this.#system.openApp(...opening)
  closeApp = (name: string) => this.#system.closeApp(name)
  minimizeApp = () => this.#focusedApp.minimizeApp()
  maximizeApp = () => this.#focusedApp.maximizeApp()
  closeFocusedApp = () => this.#focusedApp.closeFocusedApp()

  /** In the browser that the person uses. The address may come from anywhere. */
  async openWebsite(url: string): Promise<boolean> {
    try {
      if (!isWebAddress(url)) throw new Error('Only web addresses are opened')
      await shell.openExternal(url, { activate: true })
      return true
    } catch (error) {
      logger.error('Error opening website:', error)
      return false
    }
  }
}
