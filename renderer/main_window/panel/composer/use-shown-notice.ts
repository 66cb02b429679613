import { useTranslation } from 'react-i18next'
import { selectIsAssistantTaken, useWorkflowStore } from '#renderer/workflow/store'
import { useComposerNotice } from './notice.ts'

/** What is said of the field's text now: why it has to wait, for as long as it has to, or what became of it. */
export const useShownNotice = (isAtWork: boolean): string | null => {
  const { t } = useTranslation()
  const { notice, isTooEarly } = useComposerNotice()
  const isTaken = useWorkflowStore(selectIsAssistantTaken)
  const isAsked = useWorkflowStore((state) => Boolean(state.pendingQuestion ?? state.pendingToolApproval))
  if (!isTooEarly || !(isAtWork || isTaken)) return notice
  return t(isAsked ? 'common:smartTasks.aiWorkflows.status.waitingForUser' : 'common:panel.stillWorking')
}
