import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { retryLastWorkflow } from '#renderer/workflow/run'

/** Has the request that is shown carried out once more. */
export const RetryWorkflowButton = () => {
  const { t } = useTranslation()
  return (
    <Button $color="secondary" $size="small" startIcon="sync" onClick={() => void retryLastWorkflow()}>
      {t('common:smartTasks.aiWorkflows.retry.label')}
    </Button>
  )
}
