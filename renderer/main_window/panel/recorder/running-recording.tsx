import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { OpenPrivacySettingsButton } from '#renderer/controls/permissions'
import { EasyButton } from '#renderer/design-system/buttons'
import { CircularProgress } from '#renderer/design-system/kit'
import { useRecorderStore } from '#renderer/extensions/teaching'
import { MOST_RECORDED_STEPS } from '#shared/recorder'
import { IdleWarning, Line, Muted, RecordDot, Time, Title, WideButton } from './parts.ts'
import { PRESSED_ANYWHERE } from './pressed-anywhere.ts'
import { useRecordingSessionStore } from './recording-session-store.ts'

const Countdown = styled(Line)`
  flex-wrap: wrap;
  justify-content: space-between;
  gap: 0.25rem 0.75rem;
  margin-top: 0.25rem;
`

const Alert = styled(Muted)`
  color: ${({ theme }) => theme.color.error};
`

const useElapsedSeconds = (startedAtEpochMs: number | undefined): number => {
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    if (startedAtEpochMs === undefined) return
    const count = () => setSeconds(Math.max(0, Math.floor((Date.now() - startedAtEpochMs) / 1000)))
    count()
    const timer = setInterval(count, 1000)
    return () => clearInterval(timer)
  }, [startedAtEpochMs])
  return seconds
}

/** Tells how long it has gone on, and ends it. */
export const RunningRecording = () => {
  const { t } = useTranslation()
  const { startedAtEpochMs, stepCount = 0, inputCaptureActive } = useRecorderStore(({ status }) => status)
  const { micAvailable, isMicrophoneOpening, isIdle, secondsUntilAutoStop, noteActivity, stop, cancel } =
    useRecordingSessionStore()
  const seconds = useElapsedSeconds(startedAtEpochMs)
  return (
    <>
      <Line>
        {isMicrophoneOpening ? <CircularProgress /> : <RecordDot />}
        {/* People begin to talk as soon as they read that they are recorded. */}
        <Title>
          {t(
            isMicrophoneOpening
              ? 'common:microphone.controls.status.permission'
              : 'common:recordWorkflow.recording',
          )}
        </Title>
      </Line>
      <Time>
        {Math.floor(seconds / 60)}:{String(seconds % 60).padStart(2, '0')}{' '}
        <small>· {t('common:recordWorkflow.stepCount', { count: stepCount })}</small>
      </Time>
      {inputCaptureActive === false && (
        <Alert role="alert">
          {t('common:recordWorkflow.permissionNeeded')} <OpenPrivacySettingsButton pane="accessibility" />
        </Alert>
      )}
      {stepCount >= MOST_RECORDED_STEPS && (
        <Alert role="alert">{t('common:recordWorkflow.full', { count: MOST_RECORDED_STEPS })}</Alert>
      )}
      {!micAvailable && <Muted role="status">{t('common:recordWorkflow.noMic')}</Muted>}
      {isIdle ? (
        <IdleWarning>
          <p role="alert">
            <strong>{t('common:recordWorkflow.idle.title')}</strong>
            <br />
            {t('common:recordWorkflow.idle.body')}
          </p>
          <Countdown>
            <strong>{t('common:recordWorkflow.idle.countdown', { seconds: secondsUntilAutoStop })}</strong>
            <EasyButton {...PRESSED_ANYWHERE} onClick={noteActivity}>
              {t('common:recordWorkflow.idle.keepGoing')}
            </EasyButton>
          </Countdown>
        </IdleWarning>
      ) : (
        <Muted>{t('common:recordWorkflow.stopReminder')}</Muted>
      )}
      <WideButton {...PRESSED_ANYWHERE} $color="accent" startIcon="stop" onClick={() => void stop()}>
        {t('common:recordWorkflow.stopAndCreate')}
      </WideButton>
      <WideButton {...PRESSED_ANYWHERE} onClick={() => void cancel()}>
        {t('common:recordWorkflow.cancel')}
      </WideButton>
    </>
  )
}
