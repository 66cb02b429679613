import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { readAloud } from '#renderer/sounds'
import { useVoiceCommandsStore } from '#renderer/speech'
import { VirtualControllerBase } from '#shared/command-engine'
import { programControls } from '#shared/commands'
import { publish } from '#shared/events'
import type { CaptureMode, MouseButton, OutputRequest } from '#shared/outputs'
import { countUnderway } from './underway.ts'

const send = (request: OutputRequest): void => sendFromRenderer('output-send', request)

/** An output that the main process can't be asked for didn't happen. */
const perform = (request: OutputRequest): Promise<boolean> =>
  countUnderway(invokeFromRenderer('output-perform', request)).catch((error: unknown) => {
    console.error(`The output "${request.type}" failed`, error)
    return false
  })

/** The command engine of a window. The main process carries its outputs out. */
export class RendererVirtualDeviceBridge extends VirtualControllerBase {
  pressKeys(keys: readonly string[], holdTimeMilliseconds: number, isLatch: boolean): void {
    send({ type: 'press-keys', keys, holdTimeMilliseconds, isLatch })
  }
  pressKeysAsync(keys: readonly string[], holdTimeMilliseconds: number, isLatch: boolean): Promise<boolean> {
    return perform({ type: 'press-keys', keys, holdTimeMilliseconds, isLatch })
  }
  releaseKeys(keys: readonly string[]): void {
    send({ type: 'release-keys', keys })
  }
  releaseKeysAsync(keys: readonly string[]): Promise<boolean> {
    return perform({ type: 'release-keys', keys })
  }
  toggleKeys(keys: readonly string[]): void {
    send({ type: 'toggle-keys', keys })
  }
  toggleKeysAsync(keys: readonly string[]): Promise<boolean> {
    return perform({ type: 'toggle-keys', keys })
  }

  moveMouse(x: number, y: number, z?: number): void {
    send({ type: 'move-mouse', x, y, z })
  }
  moveMouseAsync(x: number, y: number, z?: number): Promise<boolean> {
    return perform({ type: 'move-mouse', x, y, z })
  }
  moveMouseProportionally(movementType: string, x: number, y: number, z?: number): void {
    send({ type: 'move-mouse-proportionally', movementType, x, y, z })
  }
  moveMouseProportionallyAsync(movementType: string, x: number, y: number, z?: number): Promise<boolean> {
    return perform({ type: 'move-mouse-proportionally', movementType, x, y, z })
  }
  clickMouse(button: MouseButton): void {
    send({ type: 'click-mouse', button })
  }
  moveJoystick(leftX: number, leftY: number, rightX: number, rightY: number): void {
    send({ type: 'move-joystick', leftX, leftY, rightX, rightY })
  }
  moveJoystickAsync(leftX: number, leftY: number, rightX: number, rightY: number): Promise<boolean> {
    return perform({ type: 'move-joystick', leftX, leftY, rightX, rightY })
  }

  type(text: string, appliesDictationCorrections: boolean): void {
    void this.typeAsync(text, appliesDictationCorrections)
  }
  typeAsync(text: string, appliesDictationCorrections: boolean, capture?: CaptureMode): Promise<boolean> {
    const endsWithEnter = !appliesDictationCorrections
    return perform({ type: 'type-if-focused', text, appliesDictationCorrections, capture, endsWithEnter })
  }

  stopAllOutputs(exceptMacroRun?: string): void {
    this.endMacros(exceptMacroRun)
    send({ type: 'stop-all', exceptMacroRun })
  }

  sendCommandEvent(command: string, output: string): void {
    this.#tellHandled(command, command)
    send({ type: 'command-event', command, output })
  }
  sendCustomCommandEvent(
    controlId: string,
    label: string,
    isRemote: boolean,
    additionalInput?: string,
  ): void {
    if (!controlId) return
    this.#tellHandled(controlId, label)
    // The main process brings it back to the panel, and people go on speaking meanwhile.
    useVoiceCommandsStore.getState().expectControl(controlId)
    send({ type: 'custom-command-event', controlId, label, isRemote, additionalInput })
  }
  speak(text: string): void {
    readAloud(text)
  }

  /** People are shown a control by its name, not by its id. */
  #tellHandled(command: string, shown: string): void {
    publish('voiceCommandHandled', { text: shown, hasResult: programControls.includes(command) })
    for (const listener of this.commandEventListeners) listener(command)
  }
}
