import { use, useEffect, useEffectEvent } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls'
import { ThemeContext } from '#renderer/design-system'
import { selectDeviceForSettings, useDeviceSettingsStore, useLocalSettingsStore } from '#renderer/settings'
import { getValueAtPath } from '#shared/lib'
import type { SettingDefinition } from './registry.ts'

const saveDevice = async (): Promise<void> => {
  const { commitDraft } = useDeviceSettingsStore.getState()
  const { resultType, errors } = await commitDraft((id, device) =>
    useDeviceStore.getState().updateDevice(id, device),
  )
  if (resultType !== 'Ok') useAlertsStore.getState().showError(errors.flat().join(', '))
}

/** Begins with the device that is chosen, else with the one that is being controlled. */
const useDeviceDraft = () => {
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const usualId = useDeviceStore((state) => state.outputDeviceId ?? state.virtualDeviceId)
  const device = useDeviceStore(
    (state) => state.getLocalDevice(selectedId) ?? state.getLocalDevice(usualId ?? null),
  )
  useEffect(() => {
    const { selectedDeviceId, draft, hasChanges, initDraft } = useDeviceSettingsStore.getState()
    // A link may have chosen another one since this was drawn.
    const shown = useDeviceStore.getState().getLocalDevice(selectedDeviceId) ?? device
    // What is being changed here stays when the device changes elsewhere.
    if (shown && (draft?.id !== shown.id || !hasChanges)) initDraft(shown)
  }, [device])
}

/** What the dialog's settings read and write. Nothing is lost when it closes, however that happens. */
export const useSettingsDrafts = () => {
  const theme = use(ThemeContext)
  const local = useLocalSettingsStore((state) => state.draft)
  const device = useDeviceSettingsStore((state) => state.draft)
  useDeviceDraft()

  const savePending = useEffectEvent(() => {
    useLocalSettingsStore.getState().commitDraft(theme)
    if (useDeviceSettingsStore.getState().hasChanges) void saveDevice()
  })
  useEffect(() => {
    useLocalSettingsStore.getState().discardDraft()
    const save = () => savePending()
    window.addEventListener('pagehide', save)
    return () => {
      window.removeEventListener('pagehide', save)
      save()
      // The next time it begins with the device that is controlled then.
      selectDeviceForSettings('')
    }
  }, [])

  const valuesOf = ({ store }: SettingDefinition) => (store === 'local' ? local : device)
  return {
    hasDevice: device !== null,
    valueOf: (setting: SettingDefinition): unknown => {
      const values = valuesOf(setting)
      return values && setting.path ? getValueAtPath(values, setting.path) : undefined
    },
    change(setting: SettingDefinition, value: unknown, isFinal: boolean, path = setting.path) {
      if (setting.store === 'local') {
        useLocalSettingsStore.getState().updateDraft(path, value)
        if (isFinal) useLocalSettingsStore.getState().commitDraft(theme)
      } else {
        useDeviceSettingsStore.getState().updateDraft(path, value)
        if (isFinal) void saveDevice()
      }
    },
  }
}
