import type { IconName } from '#shared/theme'
import { ExternalKeyboardControlDescription } from './inputs/external-keyboard.ts'
import { FaceControlDescription } from './inputs/face.ts'
import { HeadControlDescription } from './inputs/head.ts'
import { TiltControlDescription } from './inputs/tilt.ts'
import { hotkeyPrefix, IsMouseMoveCommand } from './kinds.ts'

export const faceCommands = FaceControlDescription
export const headCommands = HeadControlDescription
export const tiltControls = TiltControlDescription
export const expressionCommands = [...headCommands, ...faceCommands]
export const externalKeyboardCommands = ExternalKeyboardControlDescription
export const allControls = [...tiltControls, ...expressionCommands, ...externalKeyboardCommands]

/** How a kind of input is shown; the texts are translation keys. */
export interface CommandTypeDisplay {
  readonly title: string
  readonly question: string
  readonly description: string
  readonly icon: IconName
  /** What the icon stands for, also a translation key. */
  readonly alt: string
}

const display = (
  title: string,
  question: string,
  description: string,
  icon: IconName,
  alt: string,
): CommandTypeDisplay => ({
  title: `common:${title}`,
  question: `common:${question}`,
  description: `common:${description}`,
  icon,
  alt: `common:${alt}`,
})

const motion = display(
  'motion.titlePlural',
  'motion.question',
  'motion.description',
  'motionControl',
  'macros.kinds.motion',
)

export const commandTypesDisplay = {
  hotkey: display(
    'hotkey.titlePanel',
    'hotkey.question',
    'hotkey.description',
    'virtualButton',
    'macros.kinds.hotkey',
  ),
  spoken: display(
    'talkback.title',
    'talkback.question',
    'talkback.description',
    'speaker',
    'macros.kinds.spoken',
  ),
  voice: display(
    'voice.titlePlural',
    'voice.question',
    'voice.description',
    'voiceControl',
    'macros.kinds.voice',
  ),
  expression: display(
    'expression.titlePlural',
    'face.question',
    'expression.description',
    'faceExpression',
    'macros.kinds.expression',
  ),
  head: display('head.titlePlural', 'head.question', 'head.description', 'headMovement', 'macros.kinds.head'),
  tilt: motion,
  motion,
  external_keyboard: display(
    'keys.titlePlural',
    'keys.question',
    'keys.description',
    'virtualButton',
    'macros.kinds.keys',
  ),
  dictation: display(
    'dictation.title',
    'dictation.question',
    'dictation.description',
    'dictationPlay',
    'macros.kinds.dictation',
  ),
  other: display('other.title', 'other.question', 'other.description', 'joystick', 'macros.kinds.other'),
  smartTasks: display(
    'smartTasks.title',
    'smartTasks.title',
    'smartTasks.description',
    'ai',
    'macros.kinds.smartTasks',
  ),
} as const

/** What the chooser for a new input offers. */
export const commandOptions = ['voice', 'head', 'expression', 'hotkey', 'other'] as const

const holds = (controls: readonly { readonly value: string }[], id: string): boolean =>
  controls.some(({ value }) => value === id)

/** Name of the icon for a command. Expressions that aren't offered show as spoken ones. */
export const getCommandDisplayIcon = (id: string | null | undefined): IconName | null => {
  if (!id) return null
  if (IsMouseMoveCommand(id)) return 'mouse'
  if (holds(faceCommands, id)) return 'faceExpression'
  if (holds(headCommands, id)) return 'headMovement'
  if (holds(tiltControls, id)) return 'motionControl'
  if (holds(externalKeyboardCommands, id)) return 'keyboard'
  return id.startsWith(hotkeyPrefix) ? 'virtualButton' : 'voiceControl'
}
