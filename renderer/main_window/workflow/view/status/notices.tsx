import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Button } from '#renderer/design-system/buttons'
import { AccentPageBannerCard } from '#renderer/design-system/cards'
import { TinyValue } from '#renderer/design-system/tiny'
import { useModelsStore } from '#renderer/models/store'

const Dense = styled(AccentPageBannerCard)`
  && {
    margin-block: 0.5rem;
  }
`

const MB_PER_GB = 1024

/** Stands in the place of all that needs the assistant, on computers with too little memory for it. */
export const WorkflowUnavailableNotice = ({ dense = false }: { dense?: boolean }) => {
  const { t } = useTranslation()
  const capability = useModelsStore((state) => state.workflowCapability)
  if (!capability || capability.supported || capability.code !== 'insufficient-ram') return null
  const { ramMb } = capability
  const detectedGb = ramMb ? Math.max(1, Math.round(ramMb / MB_PER_GB)) : undefined
  const name = detectedGb ? 'insufficientRamDescriptionDetected' : 'insufficientRamDescription'
  const Card = dense ? Dense : AccentPageBannerCard
  return (
    <Card
      icon="ai"
      iconSize={dense ? 56 : 80}
      title={t('common:smartTasks.aiWorkflows.unavailable.comingSoonTitle')}
      description={t(`common:smartTasks.aiWorkflows.unavailable.${name}`, { detectedGb })}
    />
  )
}

const Column = styled.div`
  display: flex;
  flex-direction: column;
  align-items: flex-start;
  gap: 0.25rem;

  & > button {
    align-self: flex-end;
  }
`

/** A run that was cut off, as by the end of the application. */
export const InterruptedRunNotice = ({ onRetry }: { onRetry?(): Promise<void> }) => {
  const { t } = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const retry = async () => {
    setIsBusy(true)
    await onRetry?.().catch(() => undefined)
    setIsBusy(false)
  }
  return (
    <Column>
      <TinyValue icon="warningTriangle" variant="diminished_error" title={t('common:interrupted')} />
      {t('common:aiHistory.workflow.interruptedNotice')}
      {onRetry && (
        <Button
          $color="accent"
          $size="small"
          startIcon={isBusy ? 'circularProgress' : 'send'}
          disabled={isBusy}
          onClick={() => void retry()}
        >
          {t('common:smartTasks.aiWorkflows.retry.label')}
        </Button>
      )}
    </Column>
  )
}
