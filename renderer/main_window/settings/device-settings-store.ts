import type { ReactNode } from 'react'
import { create } from 'zustand'
import { ApiResult } from '#shared/cloud'
import type { UserDevice } from '#shared/devices'
import { messageOf, setNestedValue } from '#shared/lib'

interface DeviceSettingsState {
  /** The device that the settings are about. It may be chosen before there is a draft. */
  selectedDeviceId: string | null
  draft: UserDevice | null
  isConnected: boolean
  hasChanges: boolean
  isLoading: boolean
  errors: readonly string[]

  initDraft(device: UserDevice): void
  updateDraft(path: string, value: unknown): void
  /** Has the whole device saved. What can't be saved stays in the draft. */
  commitDraft(
    save: (deviceId: string, device: UserDevice) => Promise<ApiResult<UserDevice>>,
  ): Promise<ApiResult<UserDevice | null>>
  discardDraft(device: UserDevice): void
}

/** The settings of one device of the account while a screen changes them. */
export const useDeviceSettingsStore = create<DeviceSettingsState>()((set, get) => {
  const begin = (device: UserDevice) => ({
    // The account's own record must not change with the draft.
    draft: structuredClone(device),
    isConnected: device.isConnected ?? false,
    hasChanges: false,
    errors: [],
  })
  return {
    selectedDeviceId: null,
    draft: null,
    isConnected: false,
    hasChanges: false,
    isLoading: false,
    errors: [],

    initDraft: (device) => set({ selectedDeviceId: device.id, ...begin(device) }),

    updateDraft(path, value) {
      const draft = structuredClone(get().draft)
      if (!draft) return
      setNestedValue(draft, path.split('.'), value)
      set({ draft, hasChanges: true })
    },

    async commitDraft(save) {
      const { draft, hasChanges } = get()
      if (!hasChanges) return ApiResult.Ok(draft)
      if (!draft) return ApiResult.Invalid('No draft to commit')
      set({ isLoading: true })
      try {
        const result = await save(draft.id, draft)
        if (result.resultType === 'Ok' && result.data) {
          // What was changed while it was being saved is still to be saved.
          const isSaved = get().draft === draft
          set({ ...(isSaved && { draft: structuredClone(result.data), hasChanges: false }), errors: [] })
        } else {
          const errors = result.errors.flat()
          set({ errors: errors.length > 0 ? errors : ['Error saving device settings'] })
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
