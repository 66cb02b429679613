import type { ExpressionSettings } from '#shared/devices'
import {
  boxArea,
  boxCentre,
  getPitchDistance,
  getTiltDistance,
  getTurnDistance,
  leftEyebrowHeight,
  mouthOpenRatio,
  rightEyebrowHeight,
  smileRatio,
} from './measures.ts'
import type { TrackedFace } from './tracked-face.ts'
import { getTriggerValueFromExpressionControl as trigger } from './trigger-values.ts'

/** Whether a face shows something, compared with how it looks at rest. */
type Test = (
  face: TrackedFace,
  baseline: TrackedFace,
  settings: Partial<ExpressionSettings> | null | undefined,
) => boolean

export const isSmiling: Test = (face, baseline, settings) =>
  smileRatio(face) - smileRatio(baseline) > trigger('smile', settings)
export const isLeftEyebrowRaised: Test = (face, baseline, settings) =>
  leftEyebrowHeight(face) - leftEyebrowHeight(baseline) > trigger('eyebrows_raised', settings)
export const isRightEyebrowRaised: Test = (face, baseline, settings) =>
  rightEyebrowHeight(face) - rightEyebrowHeight(baseline) > trigger('eyebrows_raised', settings)
export const isMouthOpen: Test = (face, baseline, settings) =>
  mouthOpenRatio(face) - mouthOpenRatio(baseline) > trigger('mouth_open', settings)

export const isTiltUp: Test = (face, baseline, settings) =>
  getPitchDistance(face, baseline) < -trigger('head_tilt_back', settings)
export const isTiltDown: Test = (face, baseline, settings) =>
  getPitchDistance(face, baseline) > trigger('head_tilt_forward', settings)
export const isTiltLeft: Test = (face, baseline, settings) =>
  getTiltDistance(face, baseline) > trigger('head_tilt_left', settings)
export const isTiltRight: Test = (face, baseline, settings) =>
  getTiltDistance(face, baseline) < -trigger('head_tilt_right', settings)
export const isTurnRight: Test = (face, baseline, settings) =>
  getTurnDistance(face, baseline) > trigger('head_turn_right', settings)
export const isTurnLeft: Test = (face, baseline, settings) =>
  getTurnDistance(face, baseline) < -trigger('head_turn_left', settings)

export const isLeaningForward: Test = (face, baseline, settings) =>
  boxArea(face) > trigger('head_lean_forward', settings) * boxArea(baseline)
export const isLeaningBack: Test = (face, baseline, settings) =>
  boxArea(face) < boxArea(baseline) / trigger('head_lean_back', settings)

/** How far the head went along an axis of the picture, in parts of its own size there. */
const shift = (face: TrackedFace, baseline: TrackedFace, axis: 'x' | 'y'): number => {
  const size = face.boundingBox?.[axis === 'x' ? 'width' : 'height']
  if (!size || !baseline.boundingBox) return 0
  return (boxCentre(face)[axis] - boxCentre(baseline)[axis]) / size
}
// The picture isn't mirrored: whoever leans to their left moves to its right.
export const isLeaningLeft: Test = (face, baseline, settings) =>
  shift(face, baseline, 'x') > 1 / trigger('head_lean_left', settings)
export const isLeaningRight: Test = (face, baseline, settings) =>
  -shift(face, baseline, 'x') > 1 / trigger('head_lean_right', settings)
export const isMovingDown: Test = (face, baseline, settings) =>
  shift(face, baseline, 'y') > 1 / trigger('head_move_down', settings)
export const isMovingUp: Test = (face, baseline, settings) =>
  -shift(face, baseline, 'y') > 1 / trigger('head_move_up', settings)
