import { createLogger, type ToolRunner } from '#main/node'
import { type Clock, systemClock } from '#shared/lib'
import { type Controller, type GamepadClient, movementOf } from './controller.ts'
import { type DriverLibrary, openDriverClient } from './driver-client.ts'
import { type DriverSource, installDriver } from './install-driver.ts'

const TAP_MS = 50
const logger = createLogger('[GamepadService]:')

interface GamepadServices {
  /** Loads the driver's library, which only Windows has. Fails when its package isn't installed. */
  readonly loadLibrary: () => DriverLibrary
  readonly system: Pick<NodeJS.Process, 'platform' | 'arch'>
  readonly driver: DriverSource
  readonly runTool: ToolRunner
  readonly clock?: Clock
}

/**
 * One virtual gamepad, which games take for a real one. Without its driver whatever is asked of it has no
 * effect, and nobody is bothered with that.
 */
export class GamepadService {
  readonly #services: GamepadServices
  readonly #clock: Clock
  readonly #heldGamepadButtons = new Set<string>()
  #client: GamepadClient | null = null
  #isConnected = false
  #controller: Controller | null = null
  #isStickMoved = false

  constructor(services: GamepadServices) {
    this.#services = services
    this.#clock = services.clock ?? systemClock
    this.#initializeVigemClient()
  }

  get isHeld(): boolean {
    return this.#heldGamepadButtons.size > 0 || this.#isStickMoved
  }

  pressGamepadButtons(buttons: readonly string[], holdMs = 0, isLatch = false): void {
    if (buttons.length === 0) return
    const isHold = holdMs > 0 || isLatch
    const what = 'press gamepad button(s)'
    this.#drive(what, (controller) => {
      for (const name of buttons) {
        if (!movementOf(name)) {
          logger.warn(`Unsupported gamepad button: ${name}`)
          continue
        }
        this.#set(controller, name, true)
        if (isHold) this.#heldGamepadButtons.add(name)
        else this.#clock.after(TAP_MS, () => this.#drive(what, () => this.#set(controller, name, false)))
      }
    })
    if (holdMs > 0 && !isLatch) this.#clock.after(holdMs, () => this.releaseGamepadButtons(buttons))
  }

  /** A button that isn't held may be in the middle of a tap and is left alone; an axis always goes back. */
  releaseGamepadButtons(buttons: readonly string[]): void {
    if (buttons.length === 0) return
    this.#drive('release gamepad button(s)', (controller) => {
      for (const name of buttons) {
        const wasHeld = this.#heldGamepadButtons.delete(name)
        if (wasHeld || typeof movementOf(name) === 'object') this.#set(controller, name, false)
      }
    })
  }

  toggleGamepadButtons(buttons: readonly string[]): void {
    for (const name of buttons)
      if (this.#heldGamepadButtons.has(name)) this.releaseGamepadButtons([name])
      else this.pressGamepadButtons([name], 0, true)
  }

  /** Both sticks at once, from -100 to 100. */
  moveJoystick(leftX: number, leftY: number, rightX: number, rightY: number): void {
    this.#drive('move joystick', ({ axis }) => {
      axis.leftX.setValue(leftX / 100)
      axis.leftY.setValue(leftY / 100)
      axis.rightX.setValue(rightX / 100)
      axis.rightY.setValue(rightY / 100)
      this.#isStickMoved = [leftX, leftY, rightX, rightY].some((part) => part !== 0)
    })
  }

  // For those who wait for an answer: true once it has begun, also when no gamepad could do it.
  async pressGamepadButtonsAsync(buttons: readonly string[], holdMs = 0, isLatch = false): Promise<boolean> {
    this.pressGamepadButtons(buttons, holdMs, isLatch)
    return true
  }
  async releaseGamepadButtonsAsync(buttons: readonly string[]): Promise<boolean> {
    this.releaseGamepadButtons(buttons)
    return true
  }
  async toggleGamepadButtonsAsync(buttons: readonly string[]): Promise<boolean> {
    this.toggleGamepadButtons(buttons)
    return true
  }
  async moveJoystickAsync(...position: [number, number, number, number]): Promise<boolean> {
    this.moveJoystick(...position)
    return true
  }

  /** Taps and holds that are under way still end as they would have. */
  stopAllOutputs(): boolean {
    try {
      this.#controller?.resetInputs()
    } catch (error) {
      logger.error('Failed to stop gamepad outputs:', error)
    }
    this.#heldGamepadButtons.clear()
    this.#isStickMoved = false
    return true
  }

  isPlatformSupported(): boolean {
    const { platform, arch } = this.#services.system
    return platform === 'win32' && arch === 'x64'
  }

  isDriverInstalled(): boolean {
    if (!this.isPlatformSupported() || !this.#client) return false
    // Connecting once more would take the controller's connection away.
    if (this.#isConnected) return true
    try {
      const error = this.#client.connect()
      if (error) logger.warn('ViGEm driver not found:', error.message)
      this.#isConnected = !error
    } catch (error) {
      logger.warn('ViGEm driver not installed or accessible:', error)
    }
    return this.#isConnected
  }

  async downloadAndInstallDriver(): Promise<boolean> {
    try {
      if (!this.isPlatformSupported()) throw new Error('ViGEm driver is only supported on Windows x64')
      await installDriver(this.#services.driver, this.#services.runTool)
    } catch (error) {
      logger.error('Failed to install ViGEm driver:', error)
      throw error
    }
    if (!this.#isConnected) this.#initializeVigemClient()
    return this.isDriverInstalled()
  }

  #initializeVigemClient(): void {
    if (!this.isPlatformSupported()) return
    try {
      this.#client = openDriverClient(this.#services.loadLibrary())
    } catch (error) {
      const isMissing = (error as NodeJS.ErrnoException).code === 'MODULE_NOT_FOUND'
      if (isMissing) logger.log('ViGEm client not available: there is no virtual gamepad without its package')
      else logger.warn('ViGEm client not available:', error)
    }
  }

  #drive(what: string, act: (controller: Controller) => void): void {
    if (!this.isDriverInstalled()) return
    try {
      act(this.#initializeXboxController())
    } catch (error) {
      logger.error(`Failed to ${what}:`, error)
    }
  }

  /** From the first time on it stays plugged in. */
  #initializeXboxController(): Controller {
    if (this.#controller) return this.#controller
    const controller = this.#client?.createX360Controller()
    const error = controller?.connect()
    if (!controller || error) throw error ?? new Error('No client')
    this.#controller = controller
    return controller
  }

  #set({ button, axis }: Controller, name: string, isPressed: boolean): void {
    const movement = movementOf(name)
    if (typeof movement === 'string') button[movement].setValue(isPressed)
    else if (movement) axis[movement[0]].setValue(isPressed ? movement[1] : 0)
  }
}
