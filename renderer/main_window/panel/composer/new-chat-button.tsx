import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useShownRequestStore } from '#renderer/context'
import { Button } from '#renderer/design-system/buttons'
import { clearAutomateThread } from '#renderer/workflow/run'
import { useHasThread, useIsRunOpen } from '#renderer/workflow/thread'
import { focusField } from '../focus/index.ts'
import { useIsRecorderOpen } from '../recorder/index.ts'

/** At the end of a line as well as of a column. */
const Leave = styled(Button)`
  margin-block: auto;
  margin-inline-start: auto;
`

/** Leaves the conversation that is shown, with the keyboard where the next one begins. */
export const NewChatButton = () => {
  const { t } = useTranslation()
  const hasThread = useHasThread()
  const isAtWork = useIsRunOpen()
  // A past chat that goes on has its own way out, beside its name.
  const isContinued = useShownRequestStore((state) => state.continueFromSession !== null)
  const isRecorderOpen = useIsRecorderOpen()
  if (!hasThread || isAtWork || isContinued || isRecorderOpen) return null
  const begin = () => {
    clearAutomateThread()
    focusField()
  }
  return (
    <Leave $color="simple" $size="small" startIcon="plusSimple" iconSize={1} onClick={begin}>
      {t('common:smartTasks.aiWorkflows.resume.new')}
    </Leave>
  )
}
