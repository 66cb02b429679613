import { expect, it } from 'vitest'
import { i18n } from '#shared/localization'
import {
  allControls,
  commandOptions,
  commandTypesDisplay,
  ExternalKeyboardControlDescription,
  expressionCommands,
  GetCommandType,
  getCommandDisplayIcon,
  getCommandDisplayName,
  getDeviceControlFeatureFlag,
  getMacroFallbackName,
  getMacroForHotkey,
  getOSKeyNames,
  IsExpressionCommand,
  IsJoystickMoveCommand,
  mouseMoveCommand,
  mouseMoveStartCommand,
  mouseMoveStopCommand,
  tiltControls,
} from './index.ts'

it.each([
  ['left_eye_close', 'expression', 'voiceControl'],
  ['smile', 'expression', 'faceExpression'],
  ['head_center', 'head', 'headMovement'],
  ['shake', 'tilt', 'motionControl'],
  ['hotkey_jump', 'hotkey', 'virtualButton'],
  ['hotkeys please', 'hotkey', 'voiceControl'],
  ['keyboard_a', 'external_keyboard', 'keyboard'],
  ['mouse_move(1,2)', 'other', 'mouse'],
  ['stop_all_outputs', 'other', 'voiceControl'],
  ['open notes', 'voice', 'voiceControl'],
])('the command "%s" is of the kind %s and shows as %s', (command, kind, icon) => {
  expect(GetCommandType(command)).toBe(kind)
  expect(getCommandDisplayIcon(command)).toBe(icon)
})

it.each([
  ['head_center', true, false],
  ['smile', true, false],
  ['joystick_move(1,0)', false, true],
  [undefined, false, false],
])('whether "%s" is a movement of face or head: %s, of a joystick: %s', (command, isBody, isJoystick) => {
  expect([IsExpressionCommand(command), IsJoystickMoveCommand(command)]).toEqual([isBody, isJoystick])
})

it('every key of an external keyboard is there once, with brace and bracket as profiles know them', () => {
  const keys = ExternalKeyboardControlDescription.map(({ value }) => value)
  expect(keys).toEqual([...new Set(keys)])
  expect(ExternalKeyboardControlDescription.find(({ title }) => title === '{')?.value).toBe(
    'keyboard_leftbracket',
  )
  expect(allControls.map(({ value }) => value).slice(4, 7)).toEqual([
    'shake',
    'head_tilt_left',
    'head_tilt_right',
  ])
})

it('shortcuts are written as the system names its keys', () => {
  expect(getOSKeyNames('Cmd+Shift+K', 'MacOS')).toBe('Command + Shift + K')
  expect(getOSKeyNames('Control+Option+K', 'MacOS')).toBe('Control + Option + K')
  expect(getOSKeyNames('Cmd+Shift+K', 'Windows')).toBe('Cmd + Shift + K')
  expect(getOSKeyNames('', 'MacOS')).toBeUndefined()
})

it('a built-in control names the feature that it needs', () => {
  expect(getDeviceControlFeatureFlag('norvanta-stop-generate-text')).toBe('enableTextGeneration')
  expect(getDeviceControlFeatureFlag('norvanta-open-panel')).toBeUndefined()
  expect(getDeviceControlFeatureFlag('constructor')).toBeUndefined()
})

it('a quick action finds the first macro that holds its command', () => {
  const macros = [{ commands: [{ command: 'jump' }] }, { commands: [{ command: 'hotkey_a' }] }]
  const twice = [...macros, ...macros]
  expect(getMacroForHotkey({ command: 'hotkey_a' }, twice)).toEqual({ m: macros[1], index: 1 })
  expect(getMacroForHotkey({ command: 'hotkey_b' }, twice)).toBeUndefined()
})

it('everything that people can choose has its texts', () => {
  const kinds = Object.values(commandTypesDisplay).flatMap(({ title, question, description, alt }) => [
    title,
    question,
    description,
    alt,
  ])
  const inputs = [...tiltControls, ...expressionCommands].flatMap(({ title, description }) => [
    title,
    description,
  ])
  const keys = ExternalKeyboardControlDescription.flatMap(({ translationKey = [] }) => translationKey)
  expect([...kinds, ...inputs, ...keys].filter((key) => !i18n.exists(key))).toEqual([])
  expect(commandOptions.map((kind) => i18n.t(commandTypesDisplay[kind].title))).toEqual([
    'Voice Controls',
    'Head Movements',
    'Face Expressions',
    'Quick Actions',
    'Other',
  ])
  expect([mouseMoveCommand(), mouseMoveStartCommand(), mouseMoveStopCommand()]).toEqual([
    'Mouse Move',
    'Mouse Move Start',
    'Mouse Move Stop',
  ])
})

it.each([
  [undefined, '- no name -', '- no name -'],
  ['mouse_move(1,2)', 'Mouse Move: (1,2)', 'mouse_move(1,2)'],
  ['smile', 'Start Smiling', 'Start Smiling'],
  ['keyboard_q', 'q', 'q'],
  ['keyboard_enter', 'Enter', 'Enter'],
  ['hotkey_jump_up', 'Tap jump_up', 'hotkey_jump_up'],
  ['Smile', "Say 'Smile'", 'Smile'],
])('people read of %j as %j, and of a macro without a name as %j', (command, shown, macroName) => {
  expect([getCommandDisplayName(command, i18n.t), getMacroFallbackName(command, i18n.t)]).toEqual([
    shown,
    macroName,
  ])
})
