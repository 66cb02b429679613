import type { ExpressionSettings } from '#shared/devices'

export interface TriggerRange {
  readonly min: number
  readonly max: number
}

// Angles of the head, in degrees.
export const headTurnLeftThresholdRange: TriggerRange = { min: 2, max: 50 }
export const headTurnRightThresholdRange: TriggerRange = { min: 2, max: 50 }
export const headTiltLeftThresholdRange: TriggerRange = { min: 2, max: 45 }
export const headTiltRightThresholdRange: TriggerRange = { min: 2, max: 45 }
export const headTiltBackThresholdRange: TriggerRange = { min: 2, max: 30 }
export const headTiltForwardThresholdRange: TriggerRange = { min: 2, max: 30 }
// Parts of the face's own width, by which it is divided.
export const headLeanLeftThresholdRange: TriggerRange = { min: 1.5, max: 8 }
export const headLeanRightThresholdRange: TriggerRange = { min: 1.5, max: 8 }
// How many times larger or smaller the face is.
export const headLeanBackThresholdRange: TriggerRange = { min: 1.5, max: 3 }
export const headLeanForwardThresholdRange: TriggerRange = { min: 1.5, max: 3 }
// Parts of the face's own height.
export const headMoveUpThresholdRange: TriggerRange = { min: 1.5, max: 8 }
export const headMoveDownThresholdRange: TriggerRange = { min: 1.5, max: 8 }
// Changes of a ratio within the face.
export const eyebrowRaiseThresholdRange: TriggerRange = { min: 0.005, max: 0.06 }
export const mouthOpenThresholdRange: TriggerRange = { min: 0.01, max: 0.6 }
export const smileThresholdRange: TriggerRange = { min: 0.01, max: 0.25 }

type Sensitivity = {
  [Name in keyof ExpressionSettings]-?: ExpressionSettings[Name] extends number ? Name : never
}[keyof ExpressionSettings]

interface Trigger {
  readonly range: TriggerRange
  readonly setting: Sensitivity
  /** For devices whose owner never set it. */
  readonly otherwise: number
  /** The face is divided by it, so a larger value is the easier one. */
  readonly isDivisor?: true
}

const triggers: Readonly<Record<string, Trigger>> = {
  head_tilt_left: { range: headTiltLeftThresholdRange, setting: 'headTiltLeft', otherwise: 20 },
  head_tilt_right: { range: headTiltRightThresholdRange, setting: 'headTiltRight', otherwise: 20 },
  // These two are stored under each other's name, and the settings offer them so.
  head_tilt_forward: { range: headTiltForwardThresholdRange, setting: 'headTiltUp', otherwise: 20 },
  head_tilt_back: { range: headTiltBackThresholdRange, setting: 'headTiltDown', otherwise: 20 },
  head_turn_left: { range: headTurnLeftThresholdRange, setting: 'headTurnLeft', otherwise: 20 },
  head_turn_right: { range: headTurnRightThresholdRange, setting: 'headTurnRight', otherwise: 20 },
  head_lean_back: { range: headLeanBackThresholdRange, setting: 'leanBack', otherwise: 4 },
  head_lean_forward: { range: headLeanForwardThresholdRange, setting: 'leanForward', otherwise: 4 },
  head_lean_left: { range: headLeanLeftThresholdRange, setting: 'leanLeft', otherwise: 4, isDivisor: true },
  head_lean_right: {
    range: headLeanRightThresholdRange,
    setting: 'leanRight',
    otherwise: 4,
    isDivisor: true,
  },
  head_move_up: { range: headMoveUpThresholdRange, setting: 'moveUp', otherwise: 4, isDivisor: true },
  head_move_down: { range: headMoveDownThresholdRange, setting: 'moveDown', otherwise: 4, isDivisor: true },
  eyebrows_raised: { range: eyebrowRaiseThresholdRange, setting: 'eyebrowRaise', otherwise: 0.035 },
  mouth_open: { range: mouthOpenThresholdRange, setting: 'mouthOpen', otherwise: 0.1 },
  mouth_close: { range: mouthOpenThresholdRange, setting: 'mouthClose', otherwise: 0.1 },
  smile: { range: smileThresholdRange, setting: 'smiling', otherwise: 0.15 },
}

/** How much a face has to change to give this command. The more sensitive the person set it, the less. */
export const getTriggerValueFromExpressionControl = (
  id: string,
  settings: Partial<ExpressionSettings> | null | undefined,
): number => {
  if (!Object.hasOwn(triggers, id)) return 0
  const trigger = triggers[id]
  if (!trigger) return 0
  const { min, max } = trigger.range
  const sensitivity = settings?.[trigger.setting]
  if (sensitivity === undefined || sensitivity === null) return trigger.otherwise
  const change = (sensitivity / 100) * (max - min)
  return trigger.isDivisor ? min + change : max - change
}

/** So long an expression isn't taken again: a smile comes and goes while it begins. */
export const commandThrottleMilliseconds: Readonly<Partial<Record<string, number>>> = {
  eyebrows_raised: 750,
  left_eye_close: 750,
  left_eye_open: 750,
  right_eye_close: 750,
  right_eye_open: 750,
  smile: 500,
}

/** When each expression began last in this window, in milliseconds, taken or not. */
export const commandExecutionTimes: Partial<Record<string, number>> = {}
