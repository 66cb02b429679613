import { useTranslation } from 'react-i18next'
import { CircularProgress } from '#renderer/design-system/kit'
import { selectHoldDictationFinishingPhase, useVoiceCommandsStore } from '#renderer/speech'
import { VoiceBar, VoiceTexts } from '../voice-bar.ts'
import { VoiceWaveform } from '../voice-waveform.tsx'

/** What is done with the words that were dictated, and its key among the texts. */
export const finishingTexts = {
  transcribing: 'common:dictation.hold.transcribing',
  rewriting: 'common:dictation.hold.aiRewriting',
  typing: 'common:dictation.hold.typing',
} as const

/** Follows a held dictation from its first word until it has been typed. */
export const HoldDictationBar = () => {
  const { t } = useTranslation()
  const finishing = useVoiceCommandsStore(selectHoldDictationFinishingPhase)
  const result = useVoiceCommandsStore((state) => state.voiceResultText)
  // What was said waits for its language.
  const isWaiting = useVoiceCommandsStore((state) => state.isLoading) && finishing === 'transcribing'
  const status = isWaiting
    ? t('common:microphone.controls.status.loadingModel')
    : finishing
      ? t(finishingTexts[finishing])
      : result || t('common:microphone.controls.status.dictating')
  return (
    <VoiceBar>
      {isWaiting ? <CircularProgress /> : <VoiceWaveform />}
      <VoiceTexts role="status">{status}</VoiceTexts>
    </VoiceBar>
  )
}
