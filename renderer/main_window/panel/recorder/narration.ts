import { invokeFromRenderer, sendFromRenderer } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import { subscribe } from '#shared/events'
import { lettersOf, together } from '#shared/lib'
import type { NarrationSegment } from '#shared/recorder'
import { monitorSpeech } from './speech-monitor.ts'

const TAG = '[workflowRecordingAudio]'
const PIECE_MS = 10_000

interface RunningAudio {
  readonly recorder: MediaRecorder
  readonly pieces: Blob[]
  readonly startedAt: number
  /** Sentences that were said to Norvanta meanwhile, and done. */
  readonly commands: Set<string>
  /** Lets go of the microphone. */
  release(): void
}

/** What is dictated is meant for a program, and may be a password: the recording doesn't even hear it. */
const muteWhileDictating = (stream: MediaStream): (() => void) => {
  const follow = ({
    isDictationMode,
    holdDictationPhase,
  }: ReturnType<typeof useVoiceCommandsStore.getState>) => {
    for (const track of stream.getAudioTracks())
      track.enabled = !isDictationMode && holdDictationPhase !== 'listening'
  }
  follow(useVoiceCommandsStore.getState())
  return useVoiceCommandsStore.subscribe(follow)
}

let running: RunningAudio | null = null
/** Another one with each start and end: a microphone that opens too late is let go at once. */
let turn = {}
let lastSpeechAt = 0

/** A microphone takes a while to open, and people speak already. One that voice controls have open hears them at once. */
const listen = async (): Promise<MediaStream> => {
  const { mediaStream, resolvePreferredInputDeviceId } = useVoiceCommandsStore.getState()
  if (mediaStream?.active) return mediaStream.clone()
  const deviceId = await resolvePreferredInputDeviceId()
  return navigator.mediaDevices.getUserMedia({
    audio: {
      ...(deviceId && { deviceId: { exact: deviceId } }),
      channelCount: 1,
      echoCancellation: true,
      noiseSuppression: true,
    },
  })
}

const open = async (): Promise<RunningAudio> => {
  const stream = await listen()
  const close = () => {
    for (const track of stream.getTracks()) track.stop()
  }
  const ends = [close, muteWhileDictating(stream)]
  try {
    const recorder = new MediaRecorder(stream)
    const pieces: Blob[] = []
    recorder.addEventListener('dataavailable', ({ data }) => {
      if (data.size > 0) pieces.push(data)
    })
    const commands = new Set<string>()
    ends.push(subscribe('voiceCommandHandled', ({ text }) => commands.add(lettersOf(text))))
    recorder.start(PIECE_MS)
    try {
      ends.push(
        monitorSpeech(stream, () => {
          lastSpeechAt = Date.now()
        }),
      )
    } catch (error) {
      console.warn(TAG, 'voice-activity monitor unavailable', error)
    }
    return { recorder, pieces, startedAt: Date.now(), commands, release: together(...ends) }
  } catch (error) {
    together(...ends)()
    throw error
  }
}

const finish = ({ recorder }: RunningAudio): Promise<void> =>
  new Promise((resolve) => {
    recorder.addEventListener('stop', () => resolve(), { once: true })
    try {
      recorder.stop()
    } catch {
      // It had ended by itself, as with a microphone that was pulled out.
      resolve()
    }
  })

const discard = (audio: RunningAudio): void => {
  void finish(audio)
  audio.release()
}

const takeRunning = (): RunningAudio | null => {
  const audio = running
  running = null
  turn = {}
  return audio
}

/** The recording of the person's words while they show something. */
export const workflowRecordingAudio = {
  /** False without a microphone. */
  async startAudio(): Promise<boolean> {
    workflowRecordingAudio.cancelAudio()
    lastSpeechAt = 0
    const mine = turn
    try {
      const audio = await open()
      if (turn === mine) {
        running = audio
        sendFromRenderer('recorder-listens')
      } else discard(audio)
      return true
    } catch (error) {
      console.warn(TAG, 'microphone unavailable; recording without narration', error)
      return false
    }
  },

  /** Gives what was said to whoever watches. What was said to Norvanta is no part of it. */
  async stopAndTranscribe(): Promise<readonly NarrationSegment[]> {
    const audio = takeRunning()
    if (!audio) return []
    try {
      await finish(audio)
      audio.release()
      if (audio.pieces.length === 0) return []
      const bytes = new Uint8Array(await new Blob(audio.pieces).arrayBuffer())
      const segments = await invokeFromRenderer('recorder-transcribe', bytes)
      return segments.flatMap(({ start, end, text }) => {
        const said = text.trim()
        if (!said || audio.commands.has(lettersOf(said))) return []
        const at = (seconds: number) => audio.startedAt + 1000 * Math.max(0, seconds)
        return [{ startEpochMs: at(start), endEpochMs: at(end), text: said }]
      })
    } catch (error) {
      console.error(TAG, 'narration transcription failed', error)
      return []
    }
  },

  cancelAudio(): void {
    const audio = takeRunning()
    if (audio) discard(audio)
  },

  /** 0 before anybody has spoken. */
  getLastSpeechAtEpochMs: (): number => lastSpeechAt,
}
