import { use, useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { selectShownDevice, useDeviceStore } from '#renderer/controls'
import { ThemeContext } from '#renderer/design-system'
import { selectDeviceForSettings, useDeviceSettingsStore, useLocalSettingsStore } from '#renderer/settings'
import { type DeviceChanges, defaultGenAISettings } from '#shared/devices'
import { getValueAtPath, setNestedValue } from '#shared/lib'
import type { SettingDefinition } from './registry.ts'

/** Saves what was changed of the device, and nothing else of it. */
const saveDevice = async (): Promise<void> => {
  const { changedPaths, commitDraft, draft, hasChanges } = useDeviceSettingsStore.getState()
  // A device that has left the account has no settings any more.
  if (!hasChanges || !useDeviceStore.getState().getLocalDevice(draft?.id ?? null)) return
  const { resultType, errors } = await commitDraft((id, device) => {
    const changes: DeviceChanges = {}
    for (const path of changedPaths)
      setNestedValue(changes, path.split('.'), getValueAtPath(device, path) ?? null)
    return useDeviceStore.getState().updateDevice(id, changes)
  })
  if (resultType !== 'Ok') useAlertsStore.getState().showError(errors.flat().join(', '))
}

/** Begins with the device that is chosen, else with the one that people work with. */
const useDeviceDraft = () => {
  const selectedId = useDeviceSettingsStore((state) => state.selectedDeviceId)
  const device = useDeviceStore((state) => state.getLocalDevice(selectedId) ?? selectShownDevice(state))
  useEffect(() => {
    const { selectedDeviceId, draft, initDraft, syncExternalDraft } = useDeviceSettingsStore.getState()
    // A link may have chosen another one since this was drawn.
    const shown = useDeviceStore.getState().getLocalDevice(selectedDeviceId) ?? device
    if (!shown) return
    if (draft?.id === shown.id) return syncExternalDraft(shown)
    void saveDevice()
    initDraft(shown)
  }, [device])
}

/** The stored values of this computer or the device. A device that leaves some out takes those of most. */
const draftOf = (store: SettingDefinition['store']) => {
  if (store === 'local') return useLocalSettingsStore.getState().draft
  const { draft } = useDeviceSettingsStore.getState()
  return draft && { ...draft, genAISettings: { ...defaultGenAISettings, ...draft.genAISettings } }
}

/** The values of the dialog's settings while it is open. Nothing is lost when it closes, however that happens. */
export const useSettingsDrafts = () => {
  const theme = use(ThemeContext)
  useLocalSettingsStore((state) => state.draft)
  const device = useDeviceSettingsStore((state) => state.draft)
  useDeviceDraft()

  const savePending = useEffectEvent(() => {
    useLocalSettingsStore.getState().commitDraft(theme)
    void saveDevice()
  })
  // Before the fields go on with what was begun in them.
  useLayoutEffect(() => useLocalSettingsStore.getState().discardDraft(), [])
  useEffect(() => {
    const save = () => savePending()
    window.addEventListener('pagehide', save)
    return () => {
      window.removeEventListener('pagehide', save)
      save()
      // The next time it begins with the device that is controlled then.
      selectDeviceForSettings('')
    }
  }, [])

  return {
    /** Whether there is such a setting now. */
    has: ({ store, isFor }: SettingDefinition): boolean =>
      store === 'local' || (device !== null && (isFor?.(device) ?? true)),
    valueOf: ({ store, path }: SettingDefinition): unknown => getValueAtPath(draftOf(store), path),
    change({ store, path: ownPath }: SettingDefinition, value: unknown, isFinal: boolean, path = ownPath) {
      const { updateDraft } = (store === 'local' ? useLocalSettingsStore : useDeviceSettingsStore).getState()
      // A field that is left reports its text once more.
      if (getValueAtPath(draftOf(store), path) !== value) updateDraft(path, value)
      if (!isFinal) return
      if (store === 'local') useLocalSettingsStore.getState().commitDraft(theme)
      else void saveDevice()
    },
  }
}
