import { described } from './description.ts'

export const ExpressionHeadTiltLeft = 'head_tilt_left'
export const ExpressionHeadTiltRight = 'head_tilt_right'
export const ExpressionHeadTiltBack = 'head_tilt_back'
export const ExpressionHeadTiltForward = 'head_tilt_forward'
export const ExpressionHeadTurnLeft = 'head_turn_left'
export const ExpressionHeadTurnRight = 'head_turn_right'
export const ExpressionHeadLeanLeft = 'head_lean_left'
export const ExpressionHeadLeanRight = 'head_lean_right'
export const ExpressionHeadLeanBack = 'head_lean_back'
export const ExpressionHeadLeanForward = 'head_lean_forward'
export const ExpressionHeadMoveDown = 'head_move_down'
export const ExpressionHeadMoveUp = 'head_move_up'
export const ExpressionHeadCenter = 'head_center'

export const HeadControls = [
  ExpressionHeadTiltLeft,
  ExpressionHeadTiltRight,
  ExpressionHeadTiltBack,
  ExpressionHeadTiltForward,
  ExpressionHeadTurnLeft,
  ExpressionHeadTurnRight,
  ExpressionHeadLeanLeft,
  ExpressionHeadLeanRight,
  ExpressionHeadLeanBack,
  ExpressionHeadLeanForward,
  ExpressionHeadMoveDown,
  ExpressionHeadMoveUp,
  ExpressionHeadCenter,
] as const

export const HeadControlDescription = [
  described(ExpressionHeadTiltLeft, 'head.tilt.left'),
  described(ExpressionHeadTiltRight, 'head.tilt.right'),
  described(ExpressionHeadTiltBack, 'head.tilt.back'),
  described(ExpressionHeadTiltForward, 'head.tilt.forward'),
  described(ExpressionHeadTurnLeft, 'head.turn.left'),
  described(ExpressionHeadTurnRight, 'head.turn.right'),
  described(ExpressionHeadLeanBack, 'head.lean.back'),
  described(ExpressionHeadLeanForward, 'head.lean.forward'),
  described(ExpressionHeadLeanLeft, 'head.lean.left'),
  described(ExpressionHeadLeanRight, 'head.lean.right'),
  described(ExpressionHeadMoveUp, 'head.lean.up'),
  described(ExpressionHeadMoveDown, 'head.lean.down'),
  described(ExpressionHeadCenter, 'head.lean.center'),
]
