import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useShownRequestStore } from '#renderer/context'
import { ConnectionRestrictedBanner } from '#renderer/controls/hub-status'
import { MixinTypographyBodySmall } from '#renderer/design-system/type'
import { isWorkflowUnavailableForRam, useModelsStore } from '#renderer/models/store'
import { WorkflowFeedbackRow } from '#renderer/workflow/run-controls'
import { useWorkflowStore } from '#renderer/workflow/store'
import { CurrentTurn, RunAttention, useHasThread, useIsRunOpen } from '#renderer/workflow/thread'
import { WorkflowHistoryTurn, WorkflowUnavailableNotice } from '#renderer/workflow/view'
import { NewChatButton } from '../composer/index.ts'
import { TextGenerationDisabledNotice } from '../create-tab/index.ts'
import { useIsRemoteDevice } from '../device/index.ts'
import { WAITS_FOR_ANSWER } from '../focus/index.ts'
import { RecordWorkflowPanel, useIsRecorderOpen } from '../recorder/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { PastChatResumePicker } from './past-chat-resume-picker.tsx'
import { TeachRun } from './teach-run.tsx'
import { WaitingFollowUp } from './waiting-follow-up.tsx'
import { WorkflowContinuationInput } from './workflow-continuation-input.tsx'

const Column = styled.div`
  display: flex;
  flex-direction: column;
  gap: 0.75rem;
  min-width: 0;
`

const Invitation = styled.p`
  margin: 0;
  color: ${({ theme }) => theme.color.textBody};
  ${MixinTypographyBodySmall}
`

const Thread = () => {
  const { t } = useTranslation()
  const turns = useWorkflowStore((state) => state.panelHistoryTurns)
  const continued = useShownRequestStore((state) => state.continueFromSession)
  const hasThread = useHasThread()
  const isAtWork = useIsRunOpen()
  /** In other modes that line tells where the next text goes. */
  const isBesideField = useDesktopPanelStore(({ panelMode }) => panelMode === 'automate')
  return (
    <Column>
      <RunAttention />
      {!isAtWork && <WaitingFollowUp />}
      {/* Past chats are for whoever begins, and the one that goes on keeps its name. */}
      {(continued || !(hasThread || isAtWork)) && <PastChatResumePicker />}
      {!isBesideField && <NewChatButton />}
      {!hasThread && !isAtWork && <Invitation>{t('common:workspace.automate.description')}</Invitation>}
      {turns.map((turn, index) => (
        <WorkflowHistoryTurn
          key={`${turn.timestamp}-${turn.prompt}`}
          {...turn}
          // Of a chat that was just brought back people want to see how it ended.
          defaultExpanded={index === turns.length - 1 && continued !== null}
        />
      ))}
      {/* Whoever has gone on to another program can have it tried again from there. Their program may have a "Copy", too. */}
      <CurrentTurn offerMark={WAITS_FOR_ANSWER} />
      {hasThread && !isAtWork && (
        <>
          <WorkflowContinuationInput />
          <TeachRun />
          <WorkflowFeedbackRow />
        </>
      )}
    </Column>
  )
}

/** The conversation with the assistant: what it needs, does and brings. */
export const AutomateTab = () => {
  const isUnavailable = useModelsStore((state) => isWorkflowUnavailableForRam(state.workflowCapability))
  const isRecorderOpen = useIsRecorderOpen()
  return (
    <ConnectionRestrictedBanner isRestricted={useIsRemoteDevice()} borderless>
      <TextGenerationDisabledNotice>
        {isRecorderOpen ? (
          <RecordWorkflowPanel />
        ) : isUnavailable ? (
          <WorkflowUnavailableNotice dense />
        ) : (
          <Thread />
        )}
      </TextGenerationDisabledNotice>
    </ConnectionRestrictedBanner>
  )
}
