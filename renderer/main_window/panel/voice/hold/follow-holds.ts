import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore } from '#renderer/controls'
import { onRendererEvent, sendFromRenderer } from '#renderer/messaging'
import { HoldDictationCapture, useVoiceCommandsStore } from '#renderer/speech'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { HoldDictationForm, HoldDictationStart } from '#shared/speech'
import { type Writing, writeHere, writeWithWhisper } from './writing.ts'

interface Session {
  readonly id: string
  readonly capture: HoldDictationCapture
  readonly writing: Writing
}

/** The last words are still on their way through the computer when the keys are let go. */
const LAST_SOUND_MS = 150
const UNDERWAY_MS = 1000

const voice = () => useVoiceCommandsStore.getState()
const tell = (key: string) => useAlertsStore.getState().showError(i18n.t(key))

/** Sends what is left of a dictation, as soon as there is a text of it. */
const finish = async ({ id, capture, writing }: Session) => {
  let isTold = false
  const underway = setInterval(() => {
    sendFromRenderer('hold-dictation-underway', id)
    if (!isTold && voice().isLoading)
      useAlertsStore.getState().showWarning(i18n.t('common:dictation.hold.waiting'))
    isTold = true
  }, UNDERWAY_MS)
  const diagnostics = capture.diagnostics()
  capture.stop()
  try {
    const rest = await writing.finish()
    sendFromRenderer('hold-dictation-segment', id, { ...rest, isFinal: true, diagnostics })
  } catch (error) {
    console.error('[HoldToDictate]: what was said could not be written down', error)
    tell('common:dictation.hold.failed')
    sendFromRenderer('hold-dictation-segment', id, { text: '', isFinal: true, diagnostics })
  } finally {
    clearInterval(underway)
  }
}

/** Listens while keys are held, as the main process asks for it; the result ends it. */
export const followHolds = (): (() => void) => {
  /** Opened already in case that the hold becomes a dictation. */
  let armed: HoldDictationCapture | null = null
  let session: Session | null = null

  const open = () => {
    const capture = new HoldDictationCapture()
    void capture.start()
    return capture
  }
  const arm = (form: HoldDictationForm) => {
    if (armed || !useCurrentDeviceStore.getState().device) return
    armed = open()
    if (form === 'text')
      voice()
        .loadVoiceModel()
        .catch(() => undefined)
  }
  const disarm = () => {
    armed?.stop()
    armed = null
  }
  const drop = () => {
    session?.capture.stop()
    session?.writing.close()
    session = null
    voice().setHoldDictationAudio(null)
  }

  const start = ({ sessionId: id, form }: HoldDictationStart) => {
    if (!useCurrentDeviceStore.getState().device) {
      disarm()
      return sendFromRenderer('hold-dictation-unavailable', id)
    }
    drop()
    const capture = armed ?? open()
    armed = null
    const writing = form === 'audio' ? writeWithWhisper(id) : writeHere(id)
    const current = { id, capture, writing }
    session = current
    voice().beginHoldDictation(id)
    capture.beginSession({
      onChunk: (samples) => writing.accept(samples),
      onLive(audio) {
        if (session !== current) return
        voice().setHoldDictationAudio(audio)
        sendFromRenderer('sound-hold-ready')
      },
      onFailed() {
        tell('common:microphone.controls.status.failed')
        if (session !== current) return
        // The message goes after a while, and nobody should talk on to a panel that seems to listen.
        voice().setHoldDictationAudio(null)
        voice().setHoldDictationPhase('idle')
      },
    })
  }

  const stop = (id: string) => {
    if (session?.id !== id) return
    const ended = session
    session = null
    setTimeout(() => {
      if (!session) voice().setHoldDictationAudio(null)
      voice().endHoldDictation(id)
      void finish(ended)
    }, LAST_SOUND_MS)
  }

  const end = together(
    onRendererEvent('hold-dictation-arm', arm),
    onRendererEvent('hold-dictation-disarm', disarm),
    onRendererEvent('hold-dictation-start', start),
    onRendererEvent('hold-dictation-stop', stop),
  )
  return () => {
    end()
    disarm()
    // Voice commands are heard again, also when nobody tells any more that the keys were let go.
    if (session) voice().endHoldDictation(session.id)
    drop()
    voice().setHoldDictationPhase('idle')
  }
}
