import { useId } from 'react'
import { PlainSelect } from '#renderer/design-system/kit'
import { QuickSetting } from '#renderer/settings'

interface InputSelectRowProps {
  /** It names the devices that have no name of their own, too. */
  label: string
  /** Shown when there is none. */
  emptyText: string
  devices: readonly MediaDeviceInfo[]
  chosenId: string | undefined
  onChoose(device: MediaDeviceInfo): void
}

/** Chooses one of the microphones or cameras that are connected. */
export const InputSelectRow = ({ label, emptyText, devices, chosenId, onChoose }: InputSelectRowProps) => {
  const labelId = useId()
  const choose = (id: string) => {
    const device = devices.find(({ deviceId }) => deviceId === id)
    if (device && id !== chosenId) onChoose(device)
  }
  return (
    <QuickSetting label={label} labelId={labelId}>
      <PlainSelect
        $size="small"
        aria-labelledby={labelId}
        disabled={devices.length === 0}
        value={chosenId ?? ''}
        onChange={({ target }) => choose(target.value)}
      >
        {devices.length === 0 && <option value="">{emptyText}</option>}
        {devices.map((device) => (
          <option key={device.deviceId} value={device.deviceId}>
            {device.label || label}
          </option>
        ))}
      </PlainSelect>
    </QuickSetting>
  )
}
