import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { clearAutomateThread } from '#renderer/workflow/run'
import { focusField } from '../focus/index.ts'

const Place = styled.div`
  align-self: flex-end;
`

/** Leaves the conversation that is shown, with the keyboard where the next one begins. */
export const NewChatButton = () => {
  const { t } = useTranslation()
  const begin = () => {
    clearAutomateThread()
    focusField()
  }
  return (
    <Place>
      <Button $color="simple" $size="small" startIcon="plusSimple" onClick={begin}>
        {t('common:smartTasks.aiWorkflows.resume.new')}
      </Button>
    </Place>
  )
}
