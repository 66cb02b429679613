import { useTranslation } from 'react-i18next'
import { css, styled } from 'styled-components'
import { useCurrentDeviceStore } from '#renderer/controls'
import { OpenPrivacySettingsButton } from '#renderer/controls/permissions'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { CircularProgress } from '#renderer/design-system/kit'
import { TourTarget } from '#renderer/design-system/layout'
import { sendFromRenderer } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import { borderRadius } from '#shared/theme'
import { useHeardText } from './use-heard-text.ts'
import { pauseVoice, resumeVoice } from './use-voice-controls.ts'
import { VoiceBar, VoiceTexts } from './voice-bar.ts'
import { VoiceWaveform } from './voice-waveform.tsx'
import { WhisperProgress } from './whisper-progress.tsx'

/** Two lines. Of a longer text the end stays in view, for it was said last. */
const Heard = styled.span`
  display: flex;
  flex-direction: column;
  justify-content: flex-end;
  max-height: 2.125rem;
  color: ${({ theme }) => theme.color.text};
  font-size: 0.8125rem;
  font-weight: 500;
  line-height: 1.0625rem;
  overflow: hidden;
  overflow-wrap: anywhere;
`

const Buttons = styled.div`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  margin-inline-start: auto;
`

/** The visible pills are 2rem high, and what can be pressed 2.5rem. */
const Switch = styled.div`
  position: relative;
  display: flex;
  isolation: isolate;

  &::before {
    position: absolute;
    z-index: -1;
    inset: 0.125rem 0;
    border-radius: ${borderRadius.pill};
    background: ${({ theme }) => theme.color.cardHover};
    content: '';
  }
`

const Choice = styled.button`
  position: relative;
  min-height: 2.5rem;
  padding: 0 0.625rem;
  border: 0;
  background: none;
  color: ${({ theme }) => theme.color.textBody};
  font: inherit;
  font-size: 0.8125rem;
  cursor: pointer;
  outline: none;

  &::before {
    position: absolute;
    z-index: -1;
    inset: 0.25rem 0.125rem;
    border-radius: ${borderRadius.pill};
    content: '';
  }

  &[aria-pressed='true'] {
    color: ${({ theme }) => theme.color.background};
    font-weight: 500;
  }

  &[aria-pressed='true']::before {
    background: ${({ theme }) => theme.color.accent};
  }

  &:focus-visible::before {
    outline: 2px solid ${({ theme }) => theme.color.accent};
    outline-offset: 2px;
  }
`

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

const DictationSwitch = () => {
  const { t } = useTranslation()
  const isDictationMode = useVoiceCommandsStore((state) => state.isDictationMode)
  const change = (isOn: boolean) => {
    useVoiceCommandsStore.getState().updateDictationMode(isOn)
    const { deviceTypeId } = useCurrentDeviceStore.getState()
    if (isOn && !isDictationMode)
      sendFromRenderer('usage-feature-used', { featureName: 'voice_dictation_on', deviceTypeId })
  }
  return (
    <TourTarget tourTargetId="#dictation-button">
      <Switch>
        <Choice type="button" aria-pressed={!isDictationMode} onClick={() => change(false)}>
          {t('common:dictation.off')}
        </Choice>
        <Choice type="button" aria-pressed={isDictationMode} onClick={() => change(true)}>
          {t('common:dictation.on')}
        </Choice>
      </Switch>
    </TourTarget>
  )
}

const PauseButton = () => {
  const { t } = useTranslation()
  const isPaused = useVoiceCommandsStore((state) => state.isPaused)
  const label = t(isPaused ? 'common:microphone.controls.resume' : 'common:microphone.controls.pause')
  return (
    <TourTarget tourTargetId="#microphone-panel-controls">
      <FooterButton
        $isActive={isPaused}
        aria-label={label}
        title={label}
        onClick={isPaused ? resumeVoice : pauseVoice}
      >
        <Icon name={isPaused ? 'play' : 'pause'} size={1.125} weight="fill" />
      </FooterButton>
    </TourTarget>
  )
}

/** How voice stands, in a word or two. */
const useStatus = () => {
  const { t } = useTranslation()
  const heard = useHeardText()
  const isFast = useCurrentDeviceStore((state) => state.device?.isOptimisticVoiceModel)
  const { checkAudioPermissions, isListening, isPaused, isDictationMode, thinking } = useVoiceCommandsStore()
  // People who can only speak have to know what still is heard.
  const [wayBack] = useVoiceCommandsStore((state) => state.voicePausedCustomControls)
  if (checkAudioPermissions === 'loading')
    return { status: t('common:microphone.controls.status.permission'), isBusy: true }
  if (!isListening) return { status: t('common:microphone.controls.status.loadingModel'), isBusy: true }
  if (isPaused) return { status: t('common:microphone.controls.status.paused'), wayBack }
  if (thinking) return { status: t('common:microphone.controls.status.thinking'), heard }
  if (!heard)
    return { status: t(`common:microphone.controls.${isDictationMode ? 'dictationPrompt' : 'prompt'}`) }
  if (isDictationMode) return { status: t('common:microphone.controls.status.dictating'), heard }
  return { status: t(`common:microphone.controls.status.${isFast ? 'optimistic' : 'listening'}`), heard }
}

/** What voice does at the moment, with the means to change it. */
export const VoiceDictationBar = () => {
  const { t } = useTranslation()
  const { status, heard, wayBack, isBusy } = useStatus()
  const { checkAudioPermissions, errors, isModelMissing, isLatencyHigh } = useVoiceCommandsStore()
  if (checkAudioPermissions === 'denied')
    return (
      <Notice $tone="error" role="alert">
        <Icon name="microphoneOff" size={1.25} />
        {t('common:microphone.permission.no')}
        <OpenPrivacySettingsButton pane="microphone" />
      </Notice>
    )
  if (errors.length > 0)
    return (
      <Notice $tone="error" role="alert">
        <Icon name="microphoneOff" size={1.25} />
        {t(`common:microphone.controls.status.${isModelMissing ? 'noModel' : 'failed'}`)}
      </Notice>
    )
  return (
    <VoiceBar>
      {isBusy ? <CircularProgress /> : <VoiceWaveform />}
      <VoiceTexts role="status">
        {status}
        {heard && <Heard>{heard}</Heard>}
        {wayBack && (
          <Heard>
            <q>{wayBack}</q>
          </Heard>
        )}
      </VoiceTexts>
      <Buttons>
        <DictationSwitch />
        <PauseButton />
      </Buttons>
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
