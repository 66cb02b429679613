import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { firstCharacters, inOneLine } from '#shared/lib'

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

/** Leads back to a text that somebody was writing when something else took its place. */
export const BackToText = ({ id, text, onClick }: BackToTextProps) => {
  const { t } = useTranslation()
  const line = inOneLine(text)
  const shown = line.length > SHOWN_CHARACTERS ? `${firstCharacters(line, SHOWN_CHARACTERS)}…` : line
  return (
    <Place id={id}>
      <Button $color="simple" $size="small" startIcon="history" onClick={onClick}>
        {t('common:smartTasks.aiWorkflows.continue.goBack', { text: shown })}
      </Button>
    </Place>
  )
}
