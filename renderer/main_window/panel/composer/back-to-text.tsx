import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { sendFromRenderer } from '#renderer/messaging'
import { firstCharacters, inOneLine } from '#shared/lib'
import { WAITS_FOR_ANSWER } from '../focus/index.ts'

const SHOWN_CHARACTERS = 40

const Place = styled.div`
  align-self: flex-start;
  max-width: 100%;
`

interface BackToTextProps {
  id?: string
  text: string
  onClick(): void
}

/**
 * Leads back to a text that somebody was writing when something else took its place. Its name is only what people say, also
 * from their program.
 */
export const BackToText = ({ id, text, onClick }: BackToTextProps) => {
  const { t } = useTranslation()
  const name = t('common:smartTasks.aiWorkflows.continue.goBack')
  const line = inOneLine(text)
  const shown = line.length > SHOWN_CHARACTERS ? `${firstCharacters(line, SHOWN_CHARACTERS)}…` : line
  const goBack = () => {
    onClick()
    // Who said its name in their program goes on here.
    sendFromRenderer('panel-focus')
  }
  return (
    <Place {...WAITS_FOR_ANSWER}>
      <Button
        data-once
        $color="simple"
        $size="small"
        startIcon="history"
        aria-label={name}
        aria-description={shown}
        onClick={goBack}
      >
        <span id={id}>
          <span>{name}</span> {shown}
        </span>
      </Button>
    </Place>
  )
}
