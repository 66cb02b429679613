import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useCurrentDeviceStore } from '#renderer/controls'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { TourTarget } from '#renderer/design-system/layout'
import { sendFromRenderer } from '#renderer/messaging'
import { useVoiceCommandsStore } from '#renderer/speech'
import { publish } from '#shared/events'
import { borderRadius } from '#shared/theme'
import { keyboardReturn } from '../keyboard-return.ts'
import { pauseVoice, resumeVoice } from '../use-voice-controls.ts'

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

/** Whoever presses a button of voice wants it for themselves, whatever other programs listen for. */
const takeVoiceBack = () => {
  if (useVoiceCommandsStore.getState().isCaptureOnly) publish('voiceTakenBack')
}

const DictationSwitch = () => {
  const { t } = useTranslation()
  const isDictationMode = useVoiceCommandsStore((state) => state.isDictationMode)
  const change = (isOn: boolean) => {
    takeVoiceBack()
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
        onClick={() => {
          takeVoiceBack()
          if (isPaused) resumeVoice()
          else pauseVoice()
        }}
      >
        <Icon name={isPaused ? 'play' : 'pause'} size={1.125} weight="fill" />
      </FooterButton>
    </TourTarget>
  )
}

/** Chooses between commands and dictation, and has voice pause. */
export const VoiceButtons = () => (
  <Buttons {...keyboardReturn}>
    <DictationSwitch />
    <PauseButton />
  </Buttons>
)
