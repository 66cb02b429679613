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
  /** Names the icon for those who don't see it. */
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
  alt,
})

const motion = display(
  'motion.titlePlural',
  'motion.question',
  'motion.description',
  'motionControl',
  'Motion Control',
)

export const commandTypesDisplay = {
  hotkey: display(
    'hotkey.titlePanel',
    'hotkey.question',
    'hotkey.description',
    'virtualButton',
    'Virtual Buttons',
  ),
  spoken: display('talkback.title', 'talkback.question', 'talkback.description', 'speaker', 'Talkback'),
  voice: display('voice.titlePlural', 'voice.question', 'voice.description', 'voiceControl', 'Voice Control'),
  expression: display(
    'expression.titlePlural',
    'face.question',
    'expression.description',
    'faceExpression',
    'Facial Expression Control',
  ),
  head: display(
    'head.titlePlural',
    'head.question',
    'head.description',
    'headMovement',
    'Head Movement Control',
  ),
  tilt: motion,
  motion,
  external_keyboard: display(
    'keys.titlePlural',
    'keys.question',
    'keys.description',
    'virtualButton',
    'Keys & Buttons',
  ),
  dictation: display(
    'dictation.title',
    'dictation.question',
    'dictation.description',
    'dictationPlay',
    'Dictation Control',
  ),
  other: display('other.title', 'other.question', 'other.description', 'voiceControl', 'Other Control'),
  smartTasks: display(
    'smartTasks.title',
    'smartTasks.title',
    'smartTasks.description',
    'ai',
    'Smart Tasks Control',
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
