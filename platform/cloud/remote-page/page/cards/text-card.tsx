import { useState } from 'react'
import { useRemote } from '../context.ts'
import { texts } from '../texts.ts'
import { SendCard } from './card.tsx'
import { Field } from './field.tsx'

export const TextCard = () => {
  const remote = useRemote()
  const [text, setText] = useState('')
  return (
    <SendCard
      title={texts.text}
      action={texts.typeText}
      isReady={text !== ''}
      onSend={async () => {
        // What didn't arrive stays, and so does what was written meanwhile: nobody has to write it again.
        if (await remote.typeText(text)) setText((now) => (now === text ? '' : now))
      }}
    >
      <Field isNamedByTitle label={texts.text} isLong value={text} onChange={setText} />
    </SendCard>
  )
}
