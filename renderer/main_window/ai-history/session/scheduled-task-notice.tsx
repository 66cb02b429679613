import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import { LightXSmall } from '#renderer/design-system/type'
import { taskPath, useScheduledTaskOfSession } from '#renderer/projects/schedule'

const Row = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem 1rem;
`

/** Says which scheduled task has started the session, and leads to it. */
export const ScheduledTaskNotice = ({ sessionId }: { sessionId: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const task = useScheduledTaskOfSession(sessionId)
  if (!task) return null
  const { taskId, taskName: name, recurring } = task
  return (
    <Row>
      <LightXSmall>
        {t(`common:scheduledTasks.fromRun.${recurring ? 'recurring' : 'scheduled'}`, { name })}
      </LightXSmall>
      <EasyButton startIcon="calendar" onClick={() => void navigate(taskPath(taskId))}>
        {t('common:scheduledTasks.fromRun.view')}
      </EasyButton>
    </Row>
  )
}
