import { useTranslation } from 'react-i18next'
import { Note } from '#renderer/design-system/notices'
import { invokeFromRenderer, useAnswer } from '#renderer/messaging'
import { useWorkflowStore } from '#renderer/workflow/store'

/** Says that the chat is stored nowhere yet, as on a full disk: it would be lost with the application. */
export const UnstoredNote = () => {
  const { t } = useTranslation()
  const sessionId = useWorkflowStore((state) => state.activeSessionId)
  const unstored = useAnswer('ai-history-changed', () => invokeFromRenderer('ai-history-unstored'))
  return (
    sessionId !== null &&
    unstored?.includes(sessionId) && <Note>{t('common:smartTasks.aiWorkflows.notStored')}</Note>
  )
}
