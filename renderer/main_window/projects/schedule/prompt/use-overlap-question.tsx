import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import type { ScheduleOverlap, ScheduleSpec } from '#shared/schedule'
import { formatDateTime } from '../schedule-texts.ts'
import { useScheduledTasksStore } from '../scheduled-tasks-store.ts'

interface Question extends ScheduleOverlap {
  answer(isAccepted: boolean): void
}

/** Asks people before they schedule two tasks for the same time. */
export const useOverlapQuestion = (): {
  /** Leaves out the task of which this is the new schedule. */
  mayRunThen(schedule: ScheduleSpec, editedTaskId?: string): Promise<boolean>
  /** For the page that asks. */
  question: ReactNode
} => {
  const { t } = useTranslation()
  const [asked, setAsked] = useState<Question | null>(null)
  const checkOverlap = useScheduledTasksStore((state) => state.checkOverlap)
  const mayRunThen = async (schedule: ScheduleSpec, editedTaskId?: string) => {
    const overlap = await checkOverlap(schedule, editedTaskId).catch((error: unknown) => {
      console.error('Whether schedules overlap is not known:', error)
      return null
    })
    if (!overlap) return true
    return new Promise<boolean>((resolve) => {
      const answer = (isAccepted: boolean) => {
        setAsked(null)
        resolve(isAccepted)
      }
      setAsked({ ...overlap, answer })
    })
  }
  const question = asked && (
    <ConfirmDialog
      open
      maxWidth="xs"
      title={t('common:scheduledTasks.overlap.title')}
      description={t('common:scheduledTasks.overlap.description', {
        name: asked.taskName,
        time: formatDateTime(asked.at),
      })}
      confirmButtonText={t('common:scheduledTasks.overlap.confirm')}
      onConfirm={() => asked.answer(true)}
      cancelButtonText={t('common:cancel')}
      onCancel={() => asked.answer(false)}
      onClose={() => asked.answer(false)}
    />
  )
  return { mayRunThen, question }
}
