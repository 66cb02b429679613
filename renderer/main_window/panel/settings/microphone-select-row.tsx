import { useTranslation } from 'react-i18next'
import { selectAudioInputDevice, useVoiceCommandsStore } from '#renderer/speech'
import { InputSelectRow } from './input-select-row.tsx'

/** How browsers call the microphone that the system chooses. */
const SYSTEM_DEFAULT = 'default'

export const MicrophoneSelectRow = () => {
  const { t } = useTranslation()
  const microphones = useVoiceCommandsStore((state) => state.audioInputDevices)
  const preferredId = useVoiceCommandsStore((state) => state.preferredInputDevice?.deviceId)
  return (
    <InputSelectRow
      label={t('common:microphone.title')}
      emptyText={t('common:microphone.empty')}
      devices={microphones}
      chosenId={preferredId ?? SYSTEM_DEFAULT}
      onChoose={(device) => void selectAudioInputDevice(device.deviceId === SYSTEM_DEFAULT ? null : device)}
    />
  )
}
