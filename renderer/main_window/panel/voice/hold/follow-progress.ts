import { useAlertsStore } from '#renderer/alerts'
import { onRendererEvent } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import { together } from '#shared/lib'
import { i18n } from '#shared/localization'
import type { HoldDictationProgress, HoldDictationTimings } from '#shared/speech'

const SHOWN_MS = 4000

const seconds = (ms: number): string =>
  (ms / 1000).toLocaleString(i18n.language, { minimumFractionDigits: 1, maximumFractionDigits: 1 })

const describe = ({ words, latencyMs, rewriteMs, rewritten }: HoldDictationTimings): string =>
  i18n.t(`common:dictation.hold.${rewritten ? 'resultRewritten' : 'result'}`, {
    words,
    seconds: seconds(latencyMs),
    rewriteSeconds: seconds(rewriteMs),
  })

/** Shows what becomes of a held dictation after the keys were let go; the result ends it. */
export const followProgress = (): (() => void) => {
  const voice = useVoiceCommandsStore.getState
  let timer: ReturnType<typeof setTimeout> | undefined
  let newest = ''

  const follow = ({ sessionId, phase, text, timings, isIncomplete }: HoldDictationProgress) => {
    const { error, showError, showWarning } = useAlertsStore.getState()
    if (isIncomplete) showError(i18n.t('common:dictation.notUnderstood'))
    // A muted microphone sounds like somebody who is silent. Whoever knows the reason already needs no other.
    else if (timings && !text && !error) showWarning(i18n.t('common:dictation.hold.nothingHeard'))
    // People always see an open microphone, also while an earlier text is still being typed.
    if (sessionId !== newest) return
    clearTimeout(timer)
    if (phase !== 'done') return voice().setHoldDictationPhase(phase)
    const result = text && timings ? describe(timings) : ''
    voice().setVoiceResultText(result)
    voice().setHoldDictationPhase(result ? 'done' : 'idle')
    timer = setTimeout(() => {
      if (voice().holdDictationPhase === 'done') voice().setHoldDictationPhase('idle')
      voice().setVoiceResultText('')
    }, SHOWN_MS)
  }

  const end = together(
    onRendererEvent('hold-dictation-start', ({ sessionId }) => {
      newest = sessionId
    }),
    onRendererEvent('hold-dictation-progress', follow),
  )
  return () => {
    end()
    clearTimeout(timer)
  }
}
