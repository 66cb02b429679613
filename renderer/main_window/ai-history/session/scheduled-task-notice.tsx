import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { taskPath, useScheduledTaskOfSession } from '#renderer/projects/schedule'
import { OriginNotice } from './origin-notice.tsx'

/** Says which scheduled task has started the session, and leads to it. */
export const ScheduledTaskNotice = ({ sessionId }: { sessionId: string }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const task = useScheduledTaskOfSession(sessionId)
  if (!task) return null
  const { taskId, taskName: name, recurring } = task
  return (
    <OriginNotice
      icon="calendar"
      action={t('common:scheduledTasks.fromRun.view')}
      onOpen={() => void navigate(taskPath(taskId))}
    >
      {t(`common:scheduledTasks.fromRun.${recurring ? 'recurring' : 'scheduled'}`, { name })}
    </OriginNotice>
  )
}
