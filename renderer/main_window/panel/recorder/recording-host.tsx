import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import {
  useIsRecording,
  useRecordCoachSync,
  useRecorderStore,
  useRecorderSync,
} from '#renderer/extensions/teaching'
import { sendFromRenderer } from '#renderer/messaging'
import { selectIsRunOpen, useWorkflowStore } from '#renderer/workflow/store'
import { useDesktopPanelStore } from '../store/index.ts'
import { workflowRecordingAudio } from './narration.ts'
import { useRecordingSessionStore } from './recording-session-store.ts'
import { awake, useRecordingIdleWatch } from './use-recording-idle-watch.ts'

const session = () => useRecordingSessionStore.getState()

const IdleWatcher = () => {
  const { t } = useTranslation()
  const { startedAtEpochMs = 0, lastInputAtEpochMs = 0 } = useRecorderStore(({ status }) => status)
  const active = useRecordingSessionStore(({ phase }) => phase !== 'processing')
  const { isIdle, secondsUntilAutoStop, noteActivity } = useRecordingIdleWatch({
    active,
    startedAtEpochMs,
    lastInputAtEpochMs,
    getLastSpeechAtEpochMs: workflowRecordingAudio.getLastSpeechAtEpochMs,
    onAutoStop: () => void session().stop({ auto: true }),
  })
  useEffect(() => {
    useRecordingSessionStore.setState({ isIdle, secondsUntilAutoStop, noteActivity })
  }, [isIdle, secondsUntilAutoStop, noteActivity])
  useEffect(
    () => () => {
      useRecordingSessionStore.setState(awake)
      // What was told of the recording is over.
      sendFromRenderer('shell-notify', null)
    },
    [],
  )
  useEffect(() => {
    if (!isIdle) return
    const { launchComposer, setRecordMode } = useDesktopPanelStore.getState()
    launchComposer({ mode: 'automate' })
    setRecordMode(true)
    // The person works in another program, where nobody reads the panel to them.
    sendFromRenderer('shell-notify', {
      title: t('common:recordWorkflow.idle.title'),
      text: t('common:recordWorkflow.idle.body'),
    })
    return () => sendFromRenderer('shell-notify', null)
  }, [isIdle, t])
  return null
}

/** A page that was lost in the middle of making a skill has left the recording behind. */
const takeUpRecording = async () => {
  await useRecorderStore.getState().refresh()
  const { isRecording, recordingId } = useRecorderStore.getState().status
  if (recordingId && !isRecording) await session().stop()
}

/** People have to see what is done for them, and what they are asked. Only a recording that goes on keeps its place. */
const giveWayToRuns = () =>
  useWorkflowStore.subscribe((now, before) => {
    if (selectIsRunOpen(now) && !selectIsRunOpen(before)) useDesktopPanelStore.getState().setRecordMode(false)
  })

/** Watches a recording for as long as it goes on, also while the panel is folded up. */
export const RecordingHost = () => {
  useRecorderSync()
  useRecordCoachSync()
  useEffect(() => void takeUpRecording(), [])
  useEffect(giveWayToRuns, [])
  return useIsRecording() && <IdleWatcher />
}
