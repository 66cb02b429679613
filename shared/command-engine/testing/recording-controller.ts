import { VirtualControllerBase } from '../virtual-controller-base.ts'

type Output = readonly [name: string, ...args: unknown[]]

/** Writes down what it is asked to do. An output that waits succeeds at once, unless a test answers it. */
export class RecordingController extends VirtualControllerBase {
  readonly outputs: Output[] = []
  /** Gives the answer of an output that waits. */
  answer: (output: Output) => boolean | Promise<boolean> = () => true

  /** What happened since the last call. */
  taken(): Output[] {
    return this.outputs.splice(0)
  }

  pressKeys = this.#sent('press')
  releaseKeys = this.#sent('release')
  toggleKeys = this.#sent('toggle')
  moveMouse = this.#sent('move')
  moveMouseProportionally = this.#sent('move proportionally')
  clickMouse = this.#sent('click')
  moveJoystick = this.#sent('joystick')
  type = this.#sent('type')
  sendCommandEvent = this.#sent('report')
  sendCustomCommandEvent = this.#sent('control')
  speak = this.#sent('speak')

  pressKeysAsync = this.#waiting('press')
  releaseKeysAsync = this.#waiting('release')
  toggleKeysAsync = this.#waiting('toggle')
  moveMouseAsync = this.#waiting('move')
  moveMouseProportionallyAsync = this.#waiting('move proportionally')
  moveJoystickAsync = this.#waiting('joystick')
  typeAsync = this.#waiting('type')

  stopAllOutputs(exceptMacroRun?: string): void {
    this.endMacros(exceptMacroRun)
    this.outputs.push(['stop'])
  }

  #sent(name: string) {
    return (...args: unknown[]): void => {
      this.outputs.push([name, ...args])
    }
  }

  #waiting(name: string) {
    return async (...args: unknown[]): Promise<boolean> => {
      const output: Output = [name, ...args]
      this.outputs.push(output)
      return this.answer(output)
    }
  }
}
