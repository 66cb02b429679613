/** A stick's way, a trigger or a way of the directional pad, from -1 or 0 to 1. */
interface Axis {
  setValue(value: number): unknown
}
interface Button {
  setValue(isPressed: boolean): unknown
}

export interface Controller {
  readonly button: Readonly<Record<ControllerButton, Button>>
  readonly axis: Readonly<Record<ControllerAxis, Axis>>
  /** Plugs it in. Gives an error, or null. */
  connect(): Error | null
  resetInputs(): void
}

export interface GamepadClient {
  /** To the driver. Gives an error when that isn't installed, or null. */
  connect(): Error | null
  createX360Controller(): Controller
}

export type ControllerButton =
  'A' | 'B' | 'X' | 'Y' | 'LEFT_SHOULDER' | 'RIGHT_SHOULDER' | 'BACK' | 'START' | 'LEFT_THUMB' | 'RIGHT_THUMB'
export type ControllerAxis =
  'leftX' | 'leftY' | 'rightX' | 'rightY' | 'leftTrigger' | 'rightTrigger' | 'dpadHorz' | 'dpadVert'

/** What moves for a button of a profile: a button, or an axis that has this value while it is pressed. */
export type Movement = ControllerButton | readonly [axis: ControllerAxis, pressed: number]

/** In the order in which web pages number the buttons, counted from 1. */
const movements: readonly Movement[] = [
  'A',
  'B',
  'X',
  'Y',
  'LEFT_SHOULDER',
  'RIGHT_SHOULDER',
  ['leftTrigger', 1],
  ['rightTrigger', 1],
  'BACK',
  'START',
  'LEFT_THUMB',
  'RIGHT_THUMB',
  ['dpadVert', 1],
  ['dpadVert', -1],
  ['dpadHorz', -1],
  ['dpadHorz', 1],
]

export const movementOf = (name: string): Movement | undefined => {
  const number = /^gamepad_button_(\d+)$/.exec(name)?.[1]
  return number === undefined ? undefined : movements[Number(number) - 1]
}
