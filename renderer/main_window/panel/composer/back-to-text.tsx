import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { sendFromRenderer } from '#renderer/messaging'
import { firstCharacters, inOneLine } from '#shared/lib'
import { focusField, WAITS_FOR_ANSWER } from '../focus/index.ts'

const SHOWN_CHARACTERS = 40

const Row = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
  min-width: 0;
`

const Place = styled.div`
  min-width: 0;
`

interface BackToTextProps {
  id?: string
  text: string
  onClick(): void
  /** Deletes the text. */
  onRemove(): void
}

/**
 * Leads back to a text that somebody was writing when something else took its place. Its name is only what people say, also
 * from their program.
 */
export const BackToText = ({ id, text, onClick, onRemove }: BackToTextProps) => {
  const { t } = useTranslation()
  const name = t('common:smartTasks.aiWorkflows.continue.goBack')
  const line = inOneLine(text)
  const shown = line.length > SHOWN_CHARACTERS ? `${firstCharacters(line, SHOWN_CHARACTERS)}…` : line
  const removal = t('common:smartTasks.aiWorkflows.continue.remove')
  const goBack = () => {
    onClick()
    // Who said its name in their program goes on here.
    sendFromRenderer('panel-focus')
  }
  const remove = () => {
    onRemove()
    // The button is gone now, and the keyboard shouldn't be with it.
    focusField()
  }
  return (
    <Row>
      <Place {...WAITS_FOR_ANSWER}>
        <Button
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
      <TinyIconButton icon="closeX" label={removal} tooltip={removal} onClick={remove} />
    </Row>
  )
}
