// @vitest-environment happy-dom
import { cleanup, fireEvent, renderHook, screen } from '@testing-library/react'
import { useState } from 'react'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { type EditedMacro, useEditProfileStore } from '#renderer/controls/profile-editor'
import { show } from '#renderer/design-system/testing'
import { GetCommandType } from '#shared/commands'
import type { MacroEvent } from '#shared/devices'
import { i18n } from '#shared/localization'
import {
  JoystickStepEditor,
  MacroActionCard,
  MacroCard,
  MacroList,
  MouseMoveStepEditor,
  type StepEditorProps,
  useMacroEditing,
} from './index.ts'
import { stepSentences } from './step-sentence.ts'

const macro = (id: string, commands: string[], events: MacroEvent[] = []): EditedMacro => ({
  id,
  name: id,
  commands: commands.map((command) => ({ command, commandType: GetCommandType(command) })),
  events,
})
const editor = () => useEditProfileStore.getState()

beforeEach(() => {
  editor().unloadProfile()
  useGlobalCustomControlsStore.setState({
    availableCustomControls: [
      {
        deviceId: 'lamp',
        deviceTypeId: 't',
        name: 'Lamp',
        controls: [{ id: 'dim', name: 'Dim', commands: [] }],
      },
    ],
  })
})
afterEach(cleanup)

const keys = ['ctrl', 'n']
test.each<[Partial<MacroEvent>, string]>([
  [{ eventType: 'KeyPress', keys }, 'Tap *Ctrl · N*'],
  [
    { eventType: 'KeyPress', keys, holdTimeMilliseconds: 500, isKeyLatch: true },
    'Press *Ctrl · N* for *500* milliseconds',
  ],
  [
    { eventType: 'KeyPress', keys, holdTimeMilliseconds: 0, isKeyLatch: true },
    'Hold *Ctrl · N* until released',
  ],
  [{ eventType: 'KeyRelease', keys: ['a', ''] }, 'Release *A*'],
  [{ eventType: 'KeyToggle', keys: ['f1'] }, 'Toggle *f1*'],
  [
    { eventType: 'Type', typedPhrase: '<strong>{{value}}</strong> $t(x)' },
    'Type *<strong>{{value}}</strong> $t(x)*',
  ],
  [{ eventType: 'PlayAudio', outputSpeech: 'Hello' }, 'Speak *"Hello"*'],
  [{ eventType: 'MouseMove', mouseMoveX: -15, mouseMoveY: 20 }, 'Move the mouse *15px left and 20px down*'],
  [{ eventType: 'MouseMove', mouseMoveX: 0, mouseMoveScroll: -3 }, 'Turn the mouse wheel *3 steps up*'],
  [{ eventType: 'Pause', holdTimeMilliseconds: 300 }, 'Pause for *300* milliseconds'],
  [{ eventType: 'StopOutputs' }, 'Stop all outputs and release keys'],
  [{ eventType: 'JoysticksMove', joystickLeftMoveX: 0 }, 'Move Joysticks'],
  [
    { eventType: 'JoysticksMove', joystickLeftMoveX: -50, joystickLeftMoveY: 25 },
    'Move the Left joystick *50% left and 25% up*',
  ],
  [
    { eventType: 'JoysticksMove', joystickRightMoveY: -100, holdTimeMilliseconds: 200 },
    'Move the Right joystick *100% down* |  for 200 milliseconds',
  ],
  [{ eventType: 'DeviceTypeCustomAction', deviceTypeCustomActionId: 'dim' }, 'Dim'],
  [
    { eventType: 'DeviceTypeCustomAction', deviceTypeCustomActionId: 'dim', additionalInputContent: 'to 20' },
    'Dim *to 20*',
  ],
  [{ eventType: 'DeviceTypeCustomAction' }, ''],
  [{ eventType: 'Later' as 'Type' }, ''],
])('the step %j reads "%s"', (event, text) => {
  const { getDeviceControlName: nameOfControl } = useGlobalCustomControlsStore.getState()
  const sentences = stepSentences(event as MacroEvent, { t: i18n.t, locale: 'en-us', nameOfControl })
  const read = sentences.map((parts) =>
    parts.map(({ text, isStrong }) => (isStrong ? `*${text}*` : text)).join(''),
  )
  expect(read.join(' | ')).toBe(text)
})

test('a card is named by its control, and reads as one sentence', () => {
  const mail = macro(
    'New message',
    ['write', 'smile'],
    [
      { eventType: 'KeyPress', keys },
      { eventType: 'Type', typedPhrase: 'Hello' },
    ],
  )
  show(
    <MacroActionCard id="mail" macro={mail}>
      Inside
    </MacroActionCard>,
  )
  const card = screen.getByRole('button', {
    name: 'New message',
    description: "When I ... Say 'write', Start Smiling. Norvanta will run... Tap Ctrl · N, Type Hello.",
  })
  expect(screen.queryByText('Inside')).toBeNull()
  fireEvent.click(card)
  screen.getByText('Inside')
})

test.each([
  [['smile'], 'Start Smiling'],
  [[], '- no name -'],
])('a macro without a name and with the inputs %j is called "%s"', (commands, name) => {
  show(<MacroCard id="a" macro={{ ...macro('a', commands), name: '' }} />)
  screen.getByRole('heading', { level: 2, name })
})

test('without macros a list says so', () => {
  show(<MacroList macros={[]} />)
  screen.getByText('There are no macros matching these criteria.')
})

let edited: EditedMacro
const Editing = ({
  editor: Editor,
  first,
}: {
  editor(props: StepEditorProps): React.ReactNode
  first: MacroEvent
}) => {
  const [current, setCurrent] = useState(macro('a', [], [{ eventType: 'Pause' }, first]))
  edited = current
  const event = current.events[1]
  return event && <Editor macro={current} event={event} eventIndex={1} onChange={setCurrent} />
}
const fill = (name: string, value: string) =>
  fireEvent.change(screen.getByRole('spinbutton', { name }), { target: { value } })
const choose = (name: string) => fireEvent.click(screen.getByRole('radio', { name }))

test('the distance and the direction of the mouse are told as one number', () => {
  show(
    <Editing
      editor={MouseMoveStepEditor}
      first={{ eventType: 'MouseMove', mouseMoveX: 0, mouseMoveScroll: 2 }}
    />,
  )
  expect(screen.getByRole<HTMLInputElement>('radio', { name: 'Left' }).checked).toBe(true)
  const moved = () => [edited.events[1]?.mouseMoveX, edited.events[1]?.mouseMoveY]
  choose('Right')
  fill('Number of pixels to Move Left/Right', '30')
  expect(moved()).toEqual([30, undefined])
  choose('Left')
  expect(moved()).toEqual([-30, undefined])
  fill('Number of pixels to Move Up/Down', '5')
  choose('Up')
  expect(moved()).toEqual([-30, -5])
  choose('Scroll Up')
  expect(edited.events).toMatchObject([{ eventType: 'Pause' }, { mouseMoveScroll: -2 }])
})

test('joysticks are moved without a pointer, no further than they go', () => {
  show(<Editing editor={JoystickStepEditor} first={{ eventType: 'JoysticksMove' }} />)
  fill('Left Joystick: Right (%)', '-40')
  fill('Right Joystick: Up (%)', '250')
  expect(edited.events[1]).toMatchObject({
    joystickLeftMoveX: -40,
    joystickLeftMoveY: 0,
    joystickRightMoveY: 100,
  })
})

const load = (...macros: EditedMacro[]) => {
  editor().updateProfileState({
    id: '1',
    name: 'Games',
    configuration: {
      macros: macros.map((held) => ({ ...held, commands: held.commands.map(({ command }) => command) })),
      hotkeys: [{ command: 'hotkey_jump', displayName: 'jump' }],
    },
  })
  return renderHook(useMacroEditing).result.current
}
const held = (id: string) => {
  const found = editor().macros.find((other) => other.id === id)
  if (!found) throw new Error(`There is no macro ${id}`)
  return found
}
const buttons = () =>
  editor().hotkeys.map(({ command, displayName, macroLocalId }) => [command, displayName, macroLocalId])

test('a copy comes first, with buttons of its own, and without the star', () => {
  const { copyMacro } = load({ ...macro('Jump', ['hotkey_jump', 'hop']), isFavorite: true }, macro('Run', []))
  const source = structuredClone(held('Jump'))
  const id = copyMacro(held('Jump'))
  expect(editor().macros.map(({ name }) => name)).toEqual(['Jump_copy', 'Jump', 'Run'])
  expect(held(id).commands.map(({ command }) => command)).toEqual(['hotkey_jump_copy', 'hop'])
  expect([held(id).isFavorite, held('Jump')]).toEqual([undefined, source])
  expect(buttons()).toEqual([
    ['hotkey_jump', 'jump', 'Jump'],
    ['hotkey_jump_copy', 'jump_copy', id],
  ])
  expect(editor().hasChanges).toBe(true)
})

test('inputs are renamed and taken away with their buttons', () => {
  const { handleCommandChange, handleRemoveCommand, handleAddCommandWithType, handleRemoveMacro } = load(
    macro('Jump', ['hop', 'hotkey_jump']),
  )
  handleCommandChange('hotkey_high', held('Jump'), 1)
  handleCommandChange('leap', held('Jump'), 0)
  expect(buttons()).toEqual([['hotkey_high', 'high', 'Jump']])
  handleAddCommandWithType(held('Jump'), 'hotkey')
  handleCommandChange('hotkey_far', held('Jump'), 2)
  expect(buttons().map(([command]) => command)).toEqual(['hotkey_high', 'hotkey_far'])
  handleRemoveCommand(held('Jump'), 1)
  expect([buttons().length, held('Jump').commands.map(({ command }) => command)]).toEqual([
    1,
    ['leap', 'hotkey_far'],
  ])
  handleRemoveMacro(held('Jump'))
  expect([editor().hotkeys, editor().macros]).toEqual([[], []])
})

test('a step is added to its macro alone, whatever is searched for', () => {
  const { handleSearchChange, handleAddStep, handleNameChange } = load(macro('Jump', []), macro('Run', []))
  handleSearchChange('run')
  const run = held('Run')
  handleNameChange('Run away', run)
  handleAddStep(run)
  expect(editor().macros.map(({ name, events }) => [name, events.length])).toEqual([
    ['Jump', 0],
    ['Run away', 1],
  ])
})
