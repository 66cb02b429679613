import { useEffect, useId, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { actInProgram } from '#renderer/controls/commands'
import { EasyButton } from '#renderer/design-system/buttons'
import { onEnter } from '#renderer/design-system/composer'
import { StyledTextField } from '#renderer/design-system/fields'
import { Icon } from '#renderer/design-system/icons'
import { CircularProgress } from '#renderer/design-system/kit'
import { useIsRecording, useRecordCoachStore, useRecorderStore } from '#renderer/extensions/teaching'
import { sendFromRenderer } from '#renderer/messaging'
import { i18n } from '#shared/localization'
import { mayUseModel, useDesktopPanelStore } from '../store/index.ts'
import { RECORDER_ID } from './open-recorder.ts'
import { Badge, Card, Halves, Line, LinkButton, Muted, Title } from './parts.ts'
import { PRESSED_ANYWHERE } from './pressed-anywhere.ts'
import { RecordWorkflowCoach } from './record-workflow-coach.tsx'
import { useRecordingSessionStore } from './recording-session-store.ts'
import { RunningRecording } from './running-recording.tsx'

const leave = () => useDesktopPanelStore.getState().setRecordMode(false)

const start = async () => {
  // A skill can't be made without one, and nobody should learn that only afterwards.
  if (!(await mayUseModel())) return
  await useRecordingSessionStore.getState().start()
  // What is to be shown happens in the program where the person was.
  await actInProgram(() => undefined)
  await useRecordingSessionStore.getState().untilHeard()
  // Whoever has a screen read to them hears nothing of the panel there.
  if (useRecorderStore.getState().status.isRecording)
    sendFromRenderer('shell-notify', {
      title: i18n.t('common:recordWorkflow.recording'),
      text: i18n.t('common:recordWorkflow.stopReminder'),
    })
}

const SetUp = ({ onShowCoach }: { onShowCoach(): void }) => {
  const { t } = useTranslation()
  const { goal, setGoal } = useRecordingSessionStore()
  return (
    <>
      <Line>
        <Badge>
          <Icon name="ai" size={1.25} />
        </Badge>
        <Title>{t('common:recordWorkflow.title')}</Title>
      </Line>
      <span>{t('common:recordWorkflow.description')}</span>
      <StyledTextField
        fullWidth
        aria-label={t('common:recordWorkflow.goalPlaceholder')}
        placeholder={t('common:recordWorkflow.goalPlaceholder')}
        value={goal}
        onChange={({ target }) => setGoal(target.value)}
        onKeyDown={onEnter(() => void start())}
      />
      <Halves>
        <EasyButton onClick={leave}>{t('common:back')}</EasyButton>
        <EasyButton
          {...PRESSED_ANYWHERE}
          $color="accent"
          startIcon="recordWorkflow"
          onClick={() => void start()}
        >
          {t('common:recordWorkflow.start')}
        </EasyButton>
      </Halves>
      <LinkButton onClick={onShowCoach}>{t('common:recordWorkflow.coach.reopen')}</LinkButton>
    </>
  )
}

const Creating = () => {
  const { t } = useTranslation()
  const autoStopped = useRecordingSessionStore((state) => state.autoStopped)
  return (
    <div role="status">
      <Line>
        <CircularProgress />
        <Title>{t('common:recordWorkflow.creating')}</Title>
      </Line>
      {autoStopped && <Muted>{t('common:recordWorkflow.idle.autoStopped')}</Muted>}
    </div>
  )
}

/** Where people show Norvanta a task: from the tips to the skill that comes of it. */
export const RecordWorkflowPanel = () => {
  const { t } = useTranslation()
  const titleId = useId()
  const card = useRef<HTMLElement>(null)
  const isCoachRequested = useDesktopPanelStore((state) => state.isRecordCoachRequested)
  const [isCoachShown, setIsCoachShown] = useState(
    () => isCoachRequested || !useRecordCoachStore.getState().hasSeenCoach,
  )
  useEffect(() => {
    if (!isCoachRequested) return
    setIsCoachShown(true)
    useDesktopPanelStore.getState().clearRecordCoachRequest()
  }, [isCoachRequested])

  const isCreating = useRecordingSessionStore(({ phase }) => phase === 'processing')
  const isRecording = useIsRecording()
  const state = isCreating ? 'creating' : isRecording ? 'recording' : isCoachShown ? 'coach' : 'setUp'
  // The button that was pressed is gone, and the keyboard must not go with it.
  useEffect(() => {
    if (state && document.activeElement === document.body) card.current?.focus({ preventScroll: true })
  }, [state])
  return (
    <Card ref={card} id={RECORDER_ID} tabIndex={-1} aria-labelledby={titleId}>
      <span id={titleId} hidden>
        {t('common:recordWorkflow.title')}
      </span>
      {state === 'creating' && <Creating />}
      {state === 'recording' && <RunningRecording />}
      {state === 'coach' && <RecordWorkflowCoach onDone={() => setIsCoachShown(false)} onBack={leave} />}
      {state === 'setUp' && <SetUp onShowCoach={() => setIsCoachShown(true)} />}
    </Card>
  )
}
