import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import type { ScheduledTask } from '#shared/schedule'
import { useScheduledTasksStore } from '../scheduled-tasks-store.ts'

/** The actions for a task on its card and its page. People are told how they went. */
export const useTaskActions = () => {
  const { t } = useTranslation()
  const tasks = useScheduledTasksStore()
  const { showError, showSuccess } = useAlertsStore()
  const orTell = (change: Promise<unknown>) =>
    void change.catch((error: unknown) => {
      console.error('A scheduled task could not be changed:', error)
      showError(t('common:saveError'))
    })
  return {
    runNow({ id, name }: ScheduledTask, runId?: string) {
      const start = async () => {
        const { started } = await tasks.runNow(id, runId)
        if (started) showSuccess(t('common:scheduledTasks.runNow.started', { name }))
        else showError(t('common:scheduledTasks.runNow.busy'))
      }
      orTell(start())
    },
    remove({ id, name }: ScheduledTask) {
      const remove = async () => {
        await tasks.deleteTask(id)
        showSuccess(t('common:macros.deleted', { name }))
      }
      orTell(remove())
    },
    setEnabled: ({ id }: ScheduledTask, isEnabled: boolean) => orTell(tasks.setEnabled(id, isEnabled)),
    ignoreMissed: ({ id }: ScheduledTask, runId?: string) => orTell(tasks.ignoreMissed(id, runId)),
    ignoreInterrupted: ({ id }: ScheduledTask, runId: string) => orTell(tasks.ignoreInterrupted(id, runId)),
  }
}
