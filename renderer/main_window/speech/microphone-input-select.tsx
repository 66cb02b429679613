import { useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { Select } from '#renderer/design-system/kit'
import { DefinitionSettingsRow, type SettingDefinition } from '#renderer/design-system/settings'
import { readLocalAppSettings } from '#renderer/settings'
import { persistAudioInputDevice } from './choose-microphone.ts'
import { findMicrophones } from './microphones.ts'

/** How browsers call the one that the system chooses. */
const SYSTEM_DEFAULT = 'default'

const Choice = styled(Select)`
  width: var(--settings-control-width);
  min-width: 150px;
` as typeof Select

/** The microphones that are connected, as long as somebody looks. */
const useMicrophones = (): readonly MediaDeviceInfo[] => {
  const [microphones, setMicrophones] = useState<readonly MediaDeviceInfo[]>([])
  useEffect(() => {
    let isWanted = true
    const find = async () => {
      const found = await findMicrophones().catch(() => [])
      if (isWanted) setMicrophones(found)
    }
    const changed = () => void find()
    changed()
    navigator.mediaDevices?.addEventListener('devicechange', changed)
    return () => {
      isWanted = false
      navigator.mediaDevices?.removeEventListener('devicechange', changed)
    }
  }, [])
  return microphones
}

interface MicrophoneInputSelectProps {
  /** The id of the one that was chosen last, connected or not. */
  value?: string | null
  definition: SettingDefinition
}

/** Chooses whom voice control and dictation listen to. */
export const MicrophoneInputSelect = ({ value, definition }: MicrophoneInputSelectProps) => {
  const { t } = useTranslation()
  const microphones = useMicrophones()
  // Storing takes a moment, and the choice should be seen at once.
  const [pending, setPending] = useState<string | null>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is stored has caught up.
  useEffect(() => setPending(null), [value])
  const isThere = (id: string) => microphones.some(({ deviceId }) => deviceId === id)

  const options = microphones.map(({ deviceId, label }) => ({
    value: deviceId,
    label: label || t('common:microphone.title'),
  }))
  if (!isThere(SYSTEM_DEFAULT))
    options.unshift({ value: SYSTEM_DEFAULT, label: t('common:microphone.edit.input.systemDefault') })
  if (value && !isThere(value)) {
    const name = readLocalAppSettings().preferredAudioInputDeviceLabel || t('common:microphone.title')
    options.push({ value, label: t('common:microphone.edit.input.notConnected', { name }) })
  }

  const choose = (id: string) => {
    setPending(id)
    persistAudioInputDevice(
      microphones.find(({ deviceId }) => deviceId === id && id !== SYSTEM_DEFAULT) ?? null,
    )
  }
  return (
    <DefinitionSettingsRow definition={definition}>
      <Choice
        aria-labelledby={`${definition.id}-label`}
        size="small"
        options={options}
        value={pending ?? (value || SYSTEM_DEFAULT)}
        onChange={choose}
      />
    </DefinitionSettingsRow>
  )
}
