import { described } from './description.ts'

export const ExpressionEyebrowsRaised = 'eyebrows_raised'
export const ExpressionSmile = 'smile'
export const ExpressionStoppedSmile = 'stop_smile'
export const ExpressionMouthOpened = 'mouth_open'
export const ExpressionMouthClosed = 'mouth_close'
export const ExpressionLeftEyeClosed = 'left_eye_close'
export const ExpressionRightEyeClosed = 'right_eye_close'
export const ExpressionLeftEyeOpened = 'left_eye_open'
export const ExpressionRightEyeOpened = 'right_eye_open'

/** Every face expression that is a command. */
export const FaceControls = [
  'left_eyebrow_raise',
  'right_eyebrow_raise',
  ExpressionEyebrowsRaised,
  'left_eyebrow_lower',
  'right_eyebrow_lower',
  'eyebrows_lower',
  ExpressionSmile,
  ExpressionStoppedSmile,
  ExpressionMouthOpened,
  ExpressionMouthClosed,
  ExpressionLeftEyeClosed,
  ExpressionRightEyeClosed,
  ExpressionLeftEyeOpened,
  ExpressionRightEyeOpened,
  'both_eyes_close',
  'both_eyes_open',
] as const

/** Those that people are offered. */
export const FaceControlDescription = [
  described(ExpressionSmile, 'expression.startSmiling'),
  described(ExpressionStoppedSmile, 'expression.stopSmiling'),
  described(ExpressionEyebrowsRaised, 'expression.eyebrows'),
  described(ExpressionMouthOpened, 'expression.openMouth'),
  described(ExpressionMouthClosed, 'expression.closeMouth'),
]
