import { useState } from 'react'
import { useRemote } from '../context.ts'
import { texts } from '../texts.ts'
import { SendCard } from './card.tsx'
import { Field } from './field.tsx'

export const CommandCard = () => {
  const remote = useRemote()
  const [command, setCommand] = useState('')
  return (
    <SendCard
      title={texts.command}
      action={texts.sendCommand}
      isReady={command.trim() !== ''}
      onSend={() => remote.sendCommand(command.trim())}
    >
      <Field
        isNamedByTitle
        label={texts.command}
        hint={texts.commandHint}
        value={command}
        onChange={setCommand}
      />
    </SendCard>
  )
}
