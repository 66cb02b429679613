import { useState } from 'react'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { useSampleTexts } from '#renderer/testing'
import type { CommandType } from '#shared/commands'
import {
  AssociatedProgramsField,
  ControlInputRow,
  DictationPhraseField,
  InputTypeChooser,
  SuggestedPromptField,
} from './index.ts'

const Wide = styled.div`
  display: flex;
  flex-direction: column;
  gap: 1rem;
  width: 100%;
`

const first: readonly [CommandType, string][] = [
  ['voice', ''],
  ['hotkey', 'hotkey_jump'],
  ['expression', 'smile'],
  ['head', 'head_tilt_left'],
  ['external_keyboard', 'keyboard_enter'],
  ['tilt', 'shake'],
  ['other', ''],
]

export const OfAControl = () => {
  const [inputs, setInputs] = useState(first)
  const [isOpen, setIsOpen] = useState(false)
  const { action } = useSampleTexts()
  return (
    <Wide>
      {inputs.map(([type, value]) => (
        <ControlInputRow
          key={type}
          commandType={type}
          value={value}
          onChange={(command) =>
            setInputs(inputs.map((input) => (input[0] === type ? [type, command] : input)))
          }
          onRemove={() => setInputs(inputs.filter((input) => input[0] !== type))}
        />
      ))}
      <Button onClick={() => setIsOpen(true)}>{action}</Button>
      <InputTypeChooser
        open={isOpen}
        fieldId=""
        onClose={() => setIsOpen(false)}
        onCommandTypeSelected={() => setIsOpen(false)}
      />
    </Wide>
  )
}

export const OfAProfile = () => {
  const { name, sentence } = useSampleTexts()
  const [text, setText] = useState('')
  const [programs, setPrograms] = useState([name])
  return (
    <Wide>
      <AssociatedProgramsField value={programs} onChange={setPrograms} />
      <DictationPhraseField value={text} onChange={setText} />
      <SuggestedPromptField value={text} placeholder={sentence} onChange={setText} />
    </Wide>
  )
}
