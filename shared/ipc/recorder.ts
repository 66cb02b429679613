import type { SkillDraft } from '#shared/extensions'
import type { NarrationSegment, RecorderStatus } from '#shared/recorder'
import type { TimedSegment } from '#shared/transcripts'

interface RecorderRequests {
  'recorder-start': (
    goal?: string,
  ) => Required<Pick<RecorderStatus, 'recordingId' | 'startedAtEpochMs' | 'inputCaptureActive'>>
  /** Ends what is captured, and keeps it. */
  'recorder-stop-capture': () => void
  /** Stores the recording as a session of the AI history. Null when there was nothing to store. */
  'recorder-stop': (
    recordingId: string,
    narration: readonly NarrationSegment[],
    goal?: string,
  ) => { readonly sessionId: string; readonly stepCount: number } | null
  'recorder-cancel': () => void
  'recorder-status': () => RecorderStatus
  /** Writes down what was said into a recording of any kind that a browser makes. Times are in seconds from its start. */
  'recorder-transcribe': (audio: Uint8Array) => readonly TimedSegment[]

  /** Drafts a skill from a session of the AI history. Answers once the draft is there, or null without one. */
  'skill-drafts-start': (sessionId: string) => { readonly draftId: string } | null
  'skill-drafts-get': (draftId: string) => SkillDraft | null
  'skill-drafts-discard': (draftId: string) => void
}

interface RecorderMessagesToMain {
  /** The person tells what they do, and it will be written down. */
  'recorder-listens': () => void
}

interface RecorderMessagesToWindows {
  'recorder-status-changed': (status: RecorderStatus) => void
}

export interface RecorderChannels {
  requests: RecorderRequests
  toMain: RecorderMessagesToMain
  toWindows: RecorderMessagesToWindows
}
