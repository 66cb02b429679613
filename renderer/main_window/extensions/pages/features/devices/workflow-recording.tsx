import { useTranslation } from 'react-i18next'
import { Button } from '#renderer/design-system/buttons'
import { TinyLabel } from '#renderer/design-system/tiny'
import { DetailSection } from '#renderer/extensions/entries'
import { GovernanceBlockedDialog, useSkillGovernanceGate } from '#renderer/extensions/governance'
import { openWorkflowRecorder } from '#renderer/extensions/teaching'
import { useFeatureSwitch } from '#renderer/settings'
import { EnableWorkflowRecording } from '#shared/features'
import type { FeatureCardProps, FeatureDetailProps } from '../catalogue.ts'
import { FeatureToggleCard } from '../feature-toggle-card.tsx'
import { Help, Paragraph, Steps } from '../parts.ts'

export const WorkflowRecordingCard = (props: FeatureCardProps) => {
  const { enabled, updating, setEnabled } = useFeatureSwitch(EnableWorkflowRecording)
  return <FeatureToggleCard {...props} enabled={enabled} toggleDisabled={updating} onToggle={setEnabled} />
}

/** What a recording takes in and what comes of it, with the way to the first one. */
export const WorkflowRecordingDetail = ({ onClose }: FeatureDetailProps) => {
  const { t } = useTranslation()
  const { enabled } = useFeatureSwitch(EnableWorkflowRecording)
  const text = (key: string) => t(`common:extensions.workflowRecording.${key}`)
  const gate = useSkillGovernanceGate()
  const start = () => {
    if (!gate.requirePersonal()) return
    onClose()
    openWorkflowRecorder({ showCoach: true })
  }
  return (
    <>
      <div>
        <TinyLabel title={text('previewBadge')} icon="sparkles" variant="diminished" />
        <Paragraph>{text('detail')}</Paragraph>
      </div>
      <DetailSection title={text('howItWorks.title')}>
        <Steps>
          {['record', 'narrate', 'review', 'run'].map((step) => (
            <li key={step}>{text(`howItWorks.${step}`)}</li>
          ))}
        </Steps>
      </DetailSection>
      <DetailSection title={text('captured.title')}>
        <Paragraph>{text('captured.description')}</Paragraph>
      </DetailSection>
      <DetailSection title={text('whereToFind.title')}>
        <Steps as="ul">
          {['workspace', 'automate', 'skills'].map((place) => (
            <li key={place}>{text(`whereToFind.${place}`)}</li>
          ))}
        </Steps>
      </DetailSection>
      <Help>{text('previewNotice')}</Help>
      {enabled && (
        <Button startIcon="recordWorkflow" onClick={start}>
          {text('startAction')}
        </Button>
      )}
      <GovernanceBlockedDialog gate={gate} extensionType="skill" />
    </>
  )
}
