import { isEqual } from 'es-toolkit'
import type { ReactNode } from 'react'
import { create } from 'zustand'
import { ApiResult } from '#shared/cloud'
import type { UserDevice } from '#shared/devices'
import { getValueAtPath, messageOf, setNestedValue } from '#shared/lib'
import { i18n } from '#shared/localization'
import { withPaths } from './drafts.ts'

interface DeviceSettingsState {
  /** The device that the settings are about. It may be chosen before there is a draft. */
  selectedDeviceId: string | null
  draft: UserDevice | null
  isConnected: boolean
  hasChanges: boolean
  changedPaths: readonly string[]
  isLoading: boolean
  errors: readonly string[]

  initDraft(device: UserDevice): void
  updateDraft(path: string, value: unknown): void
  /** Has the changes saved. Those that can't be stay in the draft. */
  commitDraft(
    save: (deviceId: string, device: UserDevice) => Promise<ApiResult<UserDevice>>,
  ): Promise<ApiResult<UserDevice | null>>
  discardDraft(device: UserDevice): void
  /** Takes up the device as it is now; what is being changed here stays. */
  syncExternalDraft(device: UserDevice): void
}

/** The settings of one device of the account while a screen changes them. */
export const useDeviceSettingsStore = create<DeviceSettingsState>()((set, get) => {
  const begin = (device: UserDevice) => ({
    // The account's own record must not change with the draft.
    draft: structuredClone(device),
    isConnected: device.isConnected ?? false,
    hasChanges: false,
    changedPaths: [],
    errors: [],
  })
  /** Only what was changed since it was sent is still to be saved. */
  const takeSaved = (saved: UserDevice, sent: UserDevice) => {
    const { draft, changedPaths } = get()
    // Another device's draft may have begun meanwhile.
    if (draft?.id !== sent.id) return
    const left = changedPaths.filter(
      (path) => !isEqual(getValueAtPath(draft, path), getValueAtPath(sent, path)),
    )
    set({ draft: withPaths(saved, draft, left), hasChanges: left.length > 0, changedPaths: left, errors: [] })
  }
  return {
    selectedDeviceId: null,
    draft: null,
    isConnected: false,
    hasChanges: false,
    changedPaths: [],
    isLoading: false,
    errors: [],

    initDraft: (device) => set({ selectedDeviceId: device.id, ...begin(device) }),

    updateDraft(path, value) {
      const { changedPaths } = get()
      const draft = structuredClone(get().draft)
      if (!draft) return
      setNestedValue(draft, path.split('.'), value)
      set({ draft, hasChanges: true, changedPaths: [...new Set([...changedPaths, path])] })
    },

    async commitDraft(save) {
      const { draft, hasChanges } = get()
      if (!hasChanges) return ApiResult.Ok(draft)
      if (!draft) return ApiResult.Invalid('No draft to commit')
      set({ isLoading: true })
      try {
        const result = await save(draft.id, draft)
        if (result.resultType === 'Ok' && result.data) {
          takeSaved(result.data, draft)
        } else {
          const errors = result.errors.flat()
          set({ errors: errors.length > 0 ? errors : [i18n.t('common:device.error.save')] })
        }
        return result
      } catch (error) {
        const text = messageOf(error)
        set({ errors: [text] })
        return { resultType: 'Unexpected', errors: [text] }
      } finally {
        set({ isLoading: false })
      }
    },

    discardDraft: (device) => set(begin(device)),

    syncExternalDraft(device) {
      const { draft, changedPaths } = get()
      if (draft?.id !== device.id) return
      set({ draft: withPaths(device, draft, changedPaths), isConnected: device.isConnected ?? false })
    },
  }
})

/** Has the settings show this device when they open next. */
export const selectDeviceForSettings = (deviceId: string): void =>
  useDeviceSettingsStore.setState({ selectedDeviceId: deviceId })

/**
 * The store for screens that expect a container.
 * @public
 */
export default {
  useContainer: useDeviceSettingsStore,
  Provider: ({ children }: { children: ReactNode }) => children,
}
