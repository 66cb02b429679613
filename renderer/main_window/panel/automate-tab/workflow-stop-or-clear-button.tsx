import { useTranslation } from 'react-i18next'
import { useShownRequestStore } from '#renderer/context'
import { TinyIconButton } from '#renderer/design-system/tiny'
import { useFieldStopsRun } from '#renderer/workflow/run-controls'
import { useWorkflowStore } from '#renderer/workflow/store'
import { useIsRunOpen } from '#renderer/workflow/thread'

/** The conversation stays in the Automate tab; the panel only stops speaking of it. */
const hide = () => useShownRequestStore.getState().setLastSubmittedPanelMode({ mode: 'control', prompt: '' })

export const WorkflowStopOrClearButton = () => {
  const { t } = useTranslation()
  const stopActiveRun = useWorkflowStore((state) => state.stopActiveRun)
  const canStop = useIsRunOpen()
  const isInField = useFieldStopsRun()
  if (canStop && isInField) return null
  const label = t(canStop ? 'common:stop' : 'common:clear')
  return (
    <TinyIconButton
      icon={canStop ? 'stop' : 'close'}
      variant="diminished"
      label={label}
      tooltip={label}
      onClick={canStop ? stopActiveRun : hide}
    />
  )
}
