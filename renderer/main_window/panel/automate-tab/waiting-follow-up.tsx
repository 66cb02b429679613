import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { firstCharacters, inOneLine } from '#shared/lib'
import { goBackTo, useFollowUps } from './follow-ups.ts'

const SHOWN_CHARACTERS = 40

const Place = styled.div`
  align-self: flex-start;
  max-width: 100%;
`

/** Leads back to a text that somebody was writing below another result, when a run took its place. */
export const WaitingFollowUp = () => {
  const { t } = useTranslation()
  const { waiting } = useFollowUps()
  if (!waiting) return null
  const line = inOneLine(waiting.text)
  const text = line.length > SHOWN_CHARACTERS ? `${firstCharacters(line, SHOWN_CHARACTERS)}…` : line
  return (
    <Place>
      <Button $color="simple" $size="small" startIcon="history" onClick={() => void goBackTo(waiting)}>
        {t('common:smartTasks.aiWorkflows.continue.goBack', { text })}
      </Button>
    </Place>
  )
}
