import { useTranslation } from 'react-i18next'
import { FooterButton } from '#renderer/design-system/actions'
import { Icon } from '#renderer/design-system/icons'
import { TourTarget } from '#renderer/design-system/layout'
import { useVoiceCommandsStore } from '#renderer/speech'
import { useDesktopPanelStore } from '../store/index.ts'

export const VoiceToggleButton = () => {
  const { t } = useTranslation()
  const isOn = useDesktopPanelStore((state) => state.isVoiceRunning)
  const toggle = useDesktopPanelStore((state) => state.toggleVoiceRunning)
  // What failed is tried again and again, and can be switched off meanwhile.
  const isStarting = useVoiceCommandsStore((state) => state.isTransitioning && state.errors.length === 0)
  const label = t(isOn ? 'common:microphone.stop' : 'common:microphone.start')
  return (
    <TourTarget tourTargetId="#voice-toggle-button">
      <FooterButton
        $borderless
        $isActive={isOn}
        aria-pressed={isOn}
        aria-label={label}
        title={label}
        disabled={isStarting}
        onClick={toggle}
      >
        <Icon name={isOn ? 'microphoneOff' : 'microphone'} size={1.25} />
      </FooterButton>
    </TourTarget>
  )
}
