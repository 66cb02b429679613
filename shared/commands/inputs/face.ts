import { described } from './description.ts'

export const ExpressionLeftEyebrowRaised = 'left_eyebrow_raise'
export const ExpressionRightEyebrowRaised = 'right_eyebrow_raise'
export const ExpressionEyebrowsRaised = 'eyebrows_raised'
export const ExpressionLeftEyebrowLowered = 'left_eyebrow_lower'
export const ExpressionRightEyebrowLowered = 'right_eyebrow_lower'
export const ExpressionEyebrowsLowered = 'eyebrows_lower'
export const ExpressionSmile = 'smile'
export const ExpressionStoppedSmile = 'stop_smile'
export const ExpressionMouthOpened = 'mouth_open'
export const ExpressionMouthClosed = 'mouth_close'
export const ExpressionLeftEyeClosed = 'left_eye_close'
export const ExpressionRightEyeClosed = 'right_eye_close'
export const ExpressionLeftEyeOpened = 'left_eye_open'
export const ExpressionRightEyeOpened = 'right_eye_open'
export const ExpressionBothEyesClosed = 'both_eyes_close'
export const ExpressionBothEyesOpened = 'both_eyes_open'

/** Every face expression that is a command. */
export const FaceControls = [
  ExpressionLeftEyebrowRaised,
  ExpressionRightEyebrowRaised,
  ExpressionEyebrowsRaised,
  ExpressionLeftEyebrowLowered,
  ExpressionRightEyebrowLowered,
  ExpressionEyebrowsLowered,
  ExpressionSmile,
  ExpressionStoppedSmile,
  ExpressionMouthOpened,
  ExpressionMouthClosed,
  ExpressionLeftEyeClosed,
  ExpressionRightEyeClosed,
  ExpressionLeftEyeOpened,
  ExpressionRightEyeOpened,
  ExpressionBothEyesClosed,
  ExpressionBothEyesOpened,
] as const

/** Those that people are offered. */
export const FaceControlDescription = [
  described(ExpressionSmile, 'expression.startSmiling'),
  described(ExpressionStoppedSmile, 'expression.stopSmiling'),
  described(ExpressionEyebrowsRaised, 'expression.eyebrows'),
  described(ExpressionMouthOpened, 'expression.openMouth'),
  described(ExpressionMouthClosed, 'expression.closeMouth'),
]
