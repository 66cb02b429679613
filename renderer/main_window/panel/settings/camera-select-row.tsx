import { useTranslation } from 'react-i18next'
import { useCameraControlsStore } from '#renderer/camera'
import { InputSelectRow } from './input-select-row.tsx'

export const CameraSelectRow = () => {
  const { t } = useTranslation()
  const { videoInputDevices, preferredCameraId, handleSelectCamera } = useCameraControlsStore()
  return (
    <InputSelectRow
      label={t('common:camera.title')}
      emptyText={t('common:camera.empty')}
      devices={videoInputDevices}
      chosenId={preferredCameraId}
      onChoose={({ deviceId }) => handleSelectCamera(deviceId)}
    />
  )
}
