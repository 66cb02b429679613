import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { useCurrentDeviceStore } from '#renderer/controls'
import { isLandingDevice } from '#renderer/controls/landing'
import { OpenPrivacySettingsButton } from '#renderer/controls/permissions'
import { Icon } from '#renderer/design-system/icons'
import { CircularProgress } from '#renderer/design-system/kit'
import { useVoiceCommandsStore } from '#renderer/speech'
import { borderRadius } from '#shared/theme'
import { voiceTrouble } from '../trouble.ts'
import { WhisperProgress } from '../whisper/whisper-progress.tsx'
import { useHeardText } from './use-heard-text.ts'
import { VoiceBar, VoiceStatus } from './voice-bar.ts'
import { VoiceButtons } from './voice-buttons.tsx'
import { VoiceWaveform } from './voice-waveform.tsx'
import { VoiceWords } from './voice-words.tsx'

const Notice = styled.p<{ $tone: 'error' | 'warning' }>`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  width: 100%;
  min-height: 2.5rem;
  margin: 0;
  padding: 0.375rem 0.75rem;
  border-radius: ${borderRadius.md};
  font-size: 0.8125rem;
  ${({ theme, $tone }) => css`
    background: ${theme.banner[$tone].background};
    color: ${theme.banner[$tone].text};
  `}

  svg {
    flex-shrink: 0;
  }
`

const useIsAtLanding = () => useCurrentDeviceStore(({ id }) => isLandingDevice(id))

/** How voice stands, in a word or two; empty while nothing was said. */
const useStatus = (hasHeard: boolean): { readonly status: string; readonly isBusy?: true } => {
  const { t } = useTranslation()
  // At the landing only phrases are heard, and nobody has chosen that.
  const isAtLanding = useIsAtLanding()
  const isFast = useCurrentDeviceStore(({ device }) => device?.isOptimisticVoiceModel) && !isAtLanding
  const { checkAudioPermissions, isListening, isPaused, isDictationMode, thinking } = useVoiceCommandsStore()
  if (checkAudioPermissions === 'loading')
    return { status: t('common:microphone.controls.status.permission'), isBusy: true }
  if (!isListening) return { status: t('common:microphone.controls.status.loadingModel'), isBusy: true }
  if (isPaused) return { status: t('common:microphone.controls.status.paused') }
  if (thinking) return { status: t('common:microphone.controls.status.thinking') }
  if (isDictationMode) return { status: hasHeard ? t('common:microphone.controls.status.dictating') : '' }
  if (isFast) return { status: t('common:microphone.controls.status.optimistic') }
  return { status: hasHeard ? t('common:microphone.controls.status.listening') : '' }
}

/** The bar that tells what voice does at the moment, with the means to change it. */
export const VoiceDictationBar = () => {
  const { t } = useTranslation()
  const heard = useHeardText()
  const isAtLanding = useIsAtLanding()
  const { status, isBusy = false } = useStatus(heard.text !== '')
  const { checkAudioPermissions, isLatencyHigh } = useVoiceCommandsStore()
  const trouble = useVoiceCommandsStore(voiceTrouble)
  if (trouble)
    return (
      <Notice $tone="error" role="alert">
        <Icon name="microphoneOff" size={1.25} />
        {t(trouble)}
        {checkAudioPermissions === 'denied' && <OpenPrivacySettingsButton pane="microphone" />}
      </Notice>
    )
  return (
    <VoiceBar>
      {isBusy ? <CircularProgress /> : <VoiceWaveform />}
      <VoiceStatus role="status">{status}</VoiceStatus>
      {/* No phrase would bring their commands back. */}
      {!isAtLanding && <VoiceButtons />}
      <VoiceWords {...heard} isReady={!isBusy} />
      <WhisperProgress />
      {isLatencyHigh && (
        <Notice $tone="warning">
          <Icon name="warningTriangle" size={1.25} />
          {t('common:microphone.controls.latency')}
        </Notice>
      )}
    </VoiceBar>
  )
}
