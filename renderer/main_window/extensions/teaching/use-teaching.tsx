import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ConfirmDialog } from '#renderer/design-system/dialogs'
import { BodySmall } from '#renderer/design-system/type'
import { switchFeature, useFeatureSwitch } from '#renderer/settings'
import { EnableWorkflowRecording } from '#shared/features'
import { openWorkflowRecorder } from './open-workflow-recorder.ts'

/** Begins a recording. Who hasn't turned recordings on is told what they take in, and asked, by the `question`. */
export const useTeaching = (): { teach(options?: { showCoach?: boolean }): void; question: ReactNode } => {
  const { t } = useTranslation()
  const { enabled } = useFeatureSwitch(EnableWorkflowRecording)
  const [isAsking, setIsAsking] = useState(false)
  const close = () => setIsAsking(false)
  const turnOn = async () => {
    close()
    if (await switchFeature(EnableWorkflowRecording, true)) openWorkflowRecorder({ showCoach: true })
  }
  return {
    teach: (options) => (enabled ? openWorkflowRecorder(options) : setIsAsking(true)),
    question: (
      <ConfirmDialog
        open={isAsking}
        title={t('common:extensions.workflowRecording.turnOn.title')}
        description={t('common:extensions.workflowRecording.description')}
        confirmButtonText={t('common:extensions.workflowRecording.turnOn.confirm')}
        onConfirm={() => void turnOn()}
        onCancel={close}
        onClose={close}
      >
        <BodySmall>
          <strong>{t('common:extensions.workflowRecording.captured.title')}</strong>
          <br />
          {t('common:extensions.workflowRecording.captured.description')}
        </BodySmall>
      </ConfirmDialog>
    ),
  }
}
