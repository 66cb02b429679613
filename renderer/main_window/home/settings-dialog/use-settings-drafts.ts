import { use, useEffect, useEffectEvent } from 'react'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls'
import { ThemeContext } from '#renderer/design-system'
import { selectDeviceForSettings, useDeviceSettingsStore, useLocalSettingsStore } from '#renderer/settings'
import { defaultGenAISettings } from '#shared/devices'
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

/** What a device doesn't say is as it is for most. */
const draftOf = (store: SettingDefinition['store']) => {
  if (store === 'local') return useLocalSettingsStore.getState().draft
  const { draft } = useDeviceSettingsStore.getState()
  return draft && { ...draft, genAISettings: { ...defaultGenAISettings, ...draft.genAISettings } }
}

/** What the dialog's settings read and write. Nothing is lost when it closes, however that happens. */
export const useSettingsDrafts = () => {
  const theme = use(ThemeContext)
  useLocalSettingsStore((state) => state.draft)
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
