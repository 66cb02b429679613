import { useState } from 'react'
import { styled } from 'styled-components'
import { SendButton } from '#renderer/design-system/actions'
import { InputShell, ShellTextArea } from '#renderer/design-system/composer'
import { Icon } from '#renderer/design-system/icons'
import { TinyButton } from '#renderer/design-system/tiny'
import { useSampleTexts } from '#renderer/testing'

const Column = styled.div`
  display: grid;
  gap: 0.75rem;
  width: 26rem;
  max-width: 100%;
`

export const Composers = () => {
  const { action, sentence, name } = useSampleTexts()
  const [text, setText] = useState('')
  return (
    <Column>
      {(['control', 'create', 'automate', 'neutral', undefined] as const).map((variant) => (
        <InputShell
          key={variant ?? 'none'}
          variant={variant}
          footerLeading={<TinyButton icon="command" title={name} />}
          footer={
            <SendButton aria-label={action}>
              <Icon name="send" />
            </SendButton>
          }
        >
          <ShellTextArea
            aria-label={`${action} ${variant ?? ''}`}
            rows={2}
            placeholder={sentence}
            value={text}
            onChange={({ target }) => setText(target.value)}
          />
        </InputShell>
      ))}
    </Column>
  )
}
