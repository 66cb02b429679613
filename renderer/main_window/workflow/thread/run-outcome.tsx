import { useTranslation } from 'react-i18next'
import { VisuallyHidden } from '#renderer/design-system/type'
import { useWorkflowStore } from '#renderer/workflow/store'

/** Tells people who don't see the screen that what they asked for is done. What went wrong speaks for itself. */
export const RunOutcome = () => {
  const { t } = useTranslation()
  const isDone = useWorkflowStore(
    ({ status, currentUserInput }) => status.status === 'completed' && currentUserInput !== null,
  )
  return (
    <VisuallyHidden role="status">
      {isDone && t('common:smartTasks.aiWorkflows.status.completed')}
    </VisuallyHidden>
  )
}
