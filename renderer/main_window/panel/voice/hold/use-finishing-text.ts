import { useTranslation } from 'react-i18next'
import { selectHoldDictationFinishingPhase, useVoiceCommandsStore } from '#renderer/speech'

const finishingTexts = {
  transcribing: 'common:dictation.hold.transcribing',
  rewriting: 'common:dictation.hold.aiRewriting',
  typing: 'common:dictation.hold.typing',
} as const

/** Tells what becomes of a held dictation once the keys were let go; empty at any other time. */
export const useFinishingText = (): { readonly status: string; readonly isWaiting: boolean } => {
  const { t } = useTranslation()
  const finishing = useVoiceCommandsStore(selectHoldDictationFinishingPhase)
  const result = useVoiceCommandsStore((state) => state.voiceResultText)
  const isLoading = useVoiceCommandsStore((state) => state.isLoading)
  // What was said waits for its language.
  if (isLoading && finishing === 'transcribing')
    return { status: t('common:microphone.controls.status.loadingModel'), isWaiting: true }
  return { status: finishing ? t(finishingTexts[finishing]) : result, isWaiting: false }
}
