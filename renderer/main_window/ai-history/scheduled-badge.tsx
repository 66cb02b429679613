import { useTranslation } from 'react-i18next'
import { TinyLabel } from '#renderer/design-system/tiny'
import type { ScheduledSessionLink } from '#shared/schedule'

/** Marks a session that somebody has scheduled. */
export const ScheduledBadge = ({ task: { recurring } }: { task: ScheduledSessionLink }) => {
  const { t } = useTranslation()
  return (
    <TinyLabel
      title={t(`common:scheduledTasks.badge.${recurring ? 'recurring' : 'scheduled'}`)}
      icon={recurring ? 'calendarDots' : 'calendarDot'}
    />
  )
}
