import { useTranslation } from 'react-i18next'
import { CircularProgress } from '#renderer/design-system/kit'
import { VoiceBar, VoiceStatus } from '../bar/voice-bar.ts'
import { VoiceWaveform } from '../bar/voice-waveform.tsx'
import { useFinishingText } from './use-finishing-text.ts'

/** Follows a held dictation from its first word until it has been typed. */
export const HoldDictationBar = () => {
  const { t } = useTranslation()
  const { status, isWaiting } = useFinishingText()
  return (
    <VoiceBar>
      {isWaiting ? <CircularProgress /> : <VoiceWaveform />}
      <VoiceStatus role="status">{status || t('common:microphone.controls.status.dictating')}</VoiceStatus>
    </VoiceBar>
  )
}
