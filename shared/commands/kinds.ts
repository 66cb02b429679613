import { externalKeyboardPrefix } from './inputs/external-keyboard.ts'
import { FaceControls } from './inputs/face.ts'
import { HeadControls } from './inputs/head.ts'
import { TiltControls } from './inputs/tilt.ts'

/** Releases everything that is held and ends every macro. */
export const StopAllOutputsCommand = 'stop_all_outputs'
/** Quick-action buttons. */
export const hotkeyPrefix = 'hotkey_'
export const mouseMovePrefix = 'mouse_move'
const joystickMovePrefix = 'joystick_move'

type Id = string | null | undefined

const isOneOf = (ids: readonly string[], id: Id): boolean => typeof id === 'string' && ids.includes(id)
const startsWith = (id: Id, prefix: string): boolean => id?.startsWith(prefix) ?? false

export const ExpressionControls = [...FaceControls, ...HeadControls] as const

export const IsFaceCommand = (id: Id): boolean => isOneOf(FaceControls, id)
export const IsHeadControl = (id: Id): boolean => isOneOf(HeadControls, id)
export const IsTiltCommand = (id: Id): boolean => isOneOf(TiltControls, id)
export const IsExpressionCommand = (id: Id): boolean => isOneOf(ExpressionControls, id)
/** Older profiles name quick actions without the underscore. */
export const IsHotkeyCommand = (id: Id): boolean => startsWith(id, 'hotkey')
export const IsMouseMoveCommand = (id: Id): boolean => startsWith(id, mouseMovePrefix)
export const IsJoystickMoveCommand = (id: Id): boolean => startsWith(id, joystickMovePrefix)
export const IsKeyboardRemapCommand = (id: Id): boolean => startsWith(id, externalKeyboardPrefix)

export type CommandType = 'expression' | 'head' | 'tilt' | 'hotkey' | 'external_keyboard' | 'other' | 'voice'

/** Which kind of input gives this command. */
export const GetCommandType = (id: string): CommandType => {
  if (IsFaceCommand(id)) return 'expression'
  if (IsHeadControl(id)) return 'head'
  if (IsTiltCommand(id)) return 'tilt'
  if (IsHotkeyCommand(id)) return 'hotkey'
  if (IsKeyboardRemapCommand(id)) return 'external_keyboard'
  return id.includes('_') ? 'other' : 'voice'
}
