import { useState } from 'react'
import { styled } from 'styled-components'
import type { EditedMacro } from '#renderer/controls/profile-editor'
import { useSampleTexts } from '#renderer/testing'
import { GetCommandType } from '#shared/commands'
import type { MacroEvent } from '#shared/devices'
import { JoystickStepEditor, MacroCard, MacroList, MouseMoveStepEditor, TalkbackField } from './index.ts'

const Wide = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1.5rem;
  width: 100%;
`

const macro = (id: string, name: string, commands: string[], events: MacroEvent[]): EditedMacro => ({
  id,
  name,
  commands: commands.map((command) => ({ command, commandType: GetCommandType(command) })),
  events,
})

const useMacros = (): EditedMacro[] => {
  const { name, action, longAction, sentence } = useSampleTexts()
  return [
    macro('new', name, [name.toLowerCase()], [{ eventType: 'KeyPress', keys: ['ctrl', 'n'] }]),
    macro(
      'thanks',
      longAction,
      [action.toLowerCase(), longAction, 'smile'],
      [
        { eventType: 'KeyPress', keys: ['ctrl', 'shift', 'r'] },
        { eventType: 'Type', typedPhrase: sentence },
        { eventType: 'KeyPress', keys: ['ctrl', 'enter'], holdTimeMilliseconds: 500 },
      ],
    ),
    macro(
      'scroll',
      '',
      ['head_tilt_left', 'hotkey_down'],
      [
        { eventType: 'MouseMove', mouseMoveX: -15, mouseMoveY: 20, mouseMoveScroll: 5 },
        { eventType: 'PlayAudio', outputSpeech: name },
      ],
    ),
    macro(
      'others',
      action,
      ['keyboard_a', 'joystick_move'],
      [
        { eventType: 'KeyPress', keys: ['w'], isKeyLatch: true },
        { eventType: 'KeyRelease', keys: ['w'] },
        { eventType: 'KeyToggle', keys: ['capslock'] },
        { eventType: 'Pause', holdTimeMilliseconds: 300 },
        {
          eventType: 'JoysticksMove',
          joystickLeftMoveX: -50,
          joystickLeftMoveY: 25,
          joystickRightMoveY: -100,
        },
        { eventType: 'DeviceTypeCustomAction', deviceTypeCustomActionId: 'x', additionalInputContent: name },
        { eventType: 'StopOutputs' },
      ],
    ),
  ]
}

export const Cards = () => <MacroList macros={useMacros()} />

export const OpenCards = () => <MacroList macros={useMacros().slice(1)} startExpanded />

export const InOnePiece = () =>
  useMacros().map((macro) => <MacroCard key={macro.id} id={`one-${macro.id}`} macro={macro} />)

export const StepEditors = () => {
  const [edited, setEdited] = useState(
    macro(
      'move',
      '',
      [],
      [{ eventType: 'MouseMove' }, { eventType: 'JoysticksMove', joystickLeftMoveX: 40 }],
    ),
  )
  const [text, setText] = useState('')
  const [mouse, joysticks] = edited.events
  if (!mouse || !joysticks) return null
  return (
    <Wide>
      <MouseMoveStepEditor macro={edited} event={mouse} eventIndex={0} onChange={setEdited} />
      <JoystickStepEditor macro={edited} event={joysticks} eventIndex={1} onChange={setEdited} />
      <TalkbackField value={text} onChange={setText} />
    </Wide>
  )
}
