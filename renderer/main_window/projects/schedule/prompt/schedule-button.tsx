import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ToolButton } from '#renderer/design-system/tiny'
import { type PromptToSchedule, SchedulePromptDialog } from './schedule-prompt-dialog.tsx'

interface ScheduleButtonProps {
  /** The prompt as it stands when the button is pressed. */
  getInput(): PromptToSchedule
  onScheduled?(): void
}

/** Stands beside a prompt, and lets people have it run later. */
export const ScheduleButton = ({ getInput, onScheduled }: ScheduleButtonProps) => {
  const { t } = useTranslation()
  const [input, setInput] = useState<PromptToSchedule | null>(null)
  const label = t('common:scheduledTasks.scheduleButton')
  return (
    <>
      <ToolButton
        icon="calendar"
        label={label}
        tooltip={label}
        variant="diminished"
        aria-haspopup="dialog"
        onClick={() => setInput(getInput())}
      />
      {input && (
        <SchedulePromptDialog input={input} onClose={() => setInput(null)} onScheduled={onScheduled} />
      )}
    </>
  )
}
