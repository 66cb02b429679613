export type MouseButton = 'left' | 'right' | 'middle'

/** How the panel keeps a text that could not be typed: for itself, or as the next piece of the last one. */
export type CaptureMode = 'newEntry' | 'addToPrevious'

/**
 * The operations by which commands act on this computer. Each comes in two forms: one that is sent off, and one named
 * "…Async" that gives its success when it is done. None of them ever fails with an error.
 *
 * Keys are names of the key table in `#shared/devices`. A list of keys is a chord; names that begin with
 * "gamepad" are buttons of the virtual gamepad.
 */
export interface Outputs {
  /** Without a hold time and not latched it is a tap; a latched key stays down until it is released. */
  pressKeys(keys: readonly string[], holdTimeMs: number, isLatch: boolean): void
  pressKeysAsync(keys: readonly string[], holdTimeMs: number, isLatch: boolean): Promise<boolean>
  releaseKeys(keys: readonly string[]): void
  releaseKeysAsync(keys: readonly string[]): Promise<boolean>
  toggleKeys(keys: readonly string[]): void
  toggleKeysAsync(keys: readonly string[]): Promise<boolean>

  /** From where the pointer is, in pixels; a positive `z` scrolls down. */
  moveMouse(x: number, y: number, z?: number): void
  moveMouseAsync(x: number, y: number, z?: number): Promise<boolean>
  moveMouseProportionally(movementType: string, x: number, y: number, z?: number): void
  moveMouseProportionallyAsync(movementType: string, x: number, y: number, z?: number): Promise<boolean>
  clickMouse(button: MouseButton): void
  /** Both sticks, from -100 to 100; up and right are positive. */
  moveJoystick(leftX: number, leftY: number, rightX: number, rightY: number): void
  moveJoystickAsync(leftX: number, leftY: number, rightX: number, rightY: number): Promise<boolean>

  /**
   * Types only where the focus takes text: on a button each blank would be a press. A text that can't be typed
   * whole is kept in the panel, by default as an entry of its own. Succeeds when the text was typed or kept.
   * Unless it was dictated, a line break at its very end is pressed as Enter: somebody has put it there to run or send the
   * text.
   */
  type(text: string, appliesDictationCorrections: boolean): void
  typeAsync(text: string, appliesDictationCorrections: boolean, capture?: CaptureMode): Promise<boolean>

  /**
   * Ends every running macro, wherever it runs, and then releases all keys and buttons. A macro whose own
   * step asks for it gives its run's id and goes on.
   */
  stopAllOutputs(exceptMacroRun?: string): void

  /** Tells the command feed what was understood, and what came of it. */
  sendCommandEvent(command: string, output: string): void
  sendCustomCommandEvent(controlId: string, label: string, isRemote: boolean, additionalInput?: string): void
  speak(text: string): void
}
