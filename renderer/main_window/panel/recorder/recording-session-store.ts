import { create } from 'zustand'
import { useAlertsStore } from '#renderer/alerts'
import { useRecordCoachStore, useRecorderStore, useSkillGenerationStore } from '#renderer/extensions/teaching'
import { invokeFromRenderer } from '#renderer/messaging'
import { publish } from '#shared/events'
import { teachDraftPath } from '#shared/extensions'
import { sharedPromise, withTimeout } from '#shared/lib'
import { i18n } from '#shared/localization'
import { useDesktopPanelStore } from '../store/index.ts'
import { workflowRecordingAudio } from './narration.ts'
import { awake } from './use-recording-idle-watch.ts'

interface RecordingSessionState {
  /** "processing" from the end of a recording until it has become a skill, or failed to. */
  phase: 'idle' | 'processing'
  /** What the person says that they are about to show. */
  goal: string
  micAvailable: boolean
  /** Keys and clicks are recorded already, but what is said would be lost. */
  isMicrophoneOpening: boolean
  /** The last recording ended by itself. */
  autoStopped: boolean
  /** Nobody has done or said anything for a while. */
  isIdle: boolean
  secondsUntilAutoStop: number

  setGoal(goal: string): void
  start(): Promise<void>
  /** Settles when the person is heard, or when there is no use in waiting for that any longer. */
  untilHeard(): Promise<void>
  stop(options?: { readonly auto?: boolean }): Promise<void>
  cancel(): Promise<void>
  noteActivity(): void
}

/** After that long nobody should go on talking to a microphone that doesn't hear them. */
const MICROPHONE_MS = 5000

/** Long enough to read what became of the recording, also for whoever looks at another program. */
const READING_MS = 10_000

/** The recording that is made in this panel, from the wish to its skill. */
export const useRecordingSessionStore = create<RecordingSessionState>()((set, get) => {
  const goalOf = () => get().goal.trim() || undefined
  const leave = () => useDesktopPanelStore.getState().setRecordMode(false)

  let microphone = Promise.resolve(true)
  let heard = Promise.resolve()

  const listen = async () => {
    const mine = workflowRecordingAudio.startAudio()
    microphone = mine
    const tell = (micAvailable: boolean) => {
      // That of an earlier recording says nothing about this one.
      if (microphone === mine) set({ micAvailable, isMicrophoneOpening: false })
    }
    // Late is better than never.
    void mine.then(tell)
    await withTimeout(mine, MICROPHONE_MS).catch(() => tell(false))
  }

  /** Gives the key of what people are told when no skill came of it. */
  const makeSkill = async (recordingId: string): Promise<string | null> => {
    await invokeFromRenderer('recorder-stop-capture')
    const narration = await workflowRecordingAudio.stopAndTranscribe()
    const recorded = await invokeFromRenderer('recorder-stop', recordingId, narration, goalOf())
    if (!recorded) return 'common:recordWorkflow.noSteps'
    const draftId = await useSkillGenerationStore
      .getState()
      .start(recorded.sessionId)
      .catch(() => null)
    if (!draftId) return 'common:recordWorkflow.keptInHistory'
    useRecordCoachStore.getState().markRecorded()
    publish('navigateTo', { path: teachDraftPath(draftId) })
    leave()
    set({ goal: '' })
    return null
  }

  return {
    phase: 'idle',
    goal: '',
    micAvailable: true,
    isMicrophoneOpening: false,
    autoStopped: false,
    ...awake,

    setGoal: (goal) => set({ goal }),

    // Whoever presses twice gets one recording, with one microphone.
    start: sharedPromise(async () => {
      if (useRecorderStore.getState().status.isRecording) return
      set({ autoStopped: false, micAvailable: true, isMicrophoneOpening: true, ...awake })
      const started = await invokeFromRenderer('recorder-start', goalOf()).catch(() => null)
      // The recording goes on meanwhile, and the next one wouldn't wait for a microphone that never opens.
      if (started?.recordingId) heard = listen()
      else {
        set({ isMicrophoneOpening: false })
        useAlertsStore.getState().showError(i18n.t('common:recordWorkflow.startError'))
      }
    }),

    untilHeard: () => heard,

    async stop({ auto = false } = {}) {
      const { recordingId } = useRecorderStore.getState().status
      if (!recordingId || get().phase === 'processing') return
      set({ phase: 'processing', autoStopped: auto, ...awake })
      const problem = await makeSkill(recordingId).catch((error: unknown) => {
        console.error('A recording did not become a skill:', error)
        return 'common:skills.teach.error'
      })
      set({ phase: 'idle' })
      if (problem) useAlertsStore.getState().showError(i18n.t(problem), READING_MS)
    },

    async cancel() {
      workflowRecordingAudio.cancelAudio()
      await invokeFromRenderer('recorder-cancel').catch(() => undefined)
      leave()
      set({ phase: 'idle', goal: '', autoStopped: false, ...awake })
    },

    noteActivity: () => set(awake),
  }
})
