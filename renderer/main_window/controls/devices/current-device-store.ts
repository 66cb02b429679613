import { isEqual } from 'es-toolkit'
import { create } from 'zustand'
import { cloud, writeCopy } from '#renderer/session'
import { ApiResult, type ResultError } from '#shared/cloud'
import { StopAllOutputsCommand } from '#shared/commands'
import type { UserDevice, UserDeviceProfile } from '#shared/devices'
import { publish } from '#shared/events'
import { DEVICE_CURRENT_PROFILE } from '#shared/session'
import { useDeviceStore } from './device-store.ts'
import { forgetStars, noteStar, withUnsavedStars } from './unsaved-stars.ts'

type TryCommand = (command: string, profile: UserDeviceProfile) => boolean | Promise<boolean>

interface CurrentDeviceValues {
  device: UserDevice | undefined
  id: string | undefined
  deviceTypeId: string | undefined
  /** What the device runs at the moment: its own profile or a public one. */
  currentProfile: UserDeviceProfile | null
  /** The profile that ran before the last automatic switch. */
  previousProfileId: string | null
  isLoading: boolean
  errors: readonly ResultError[]
  /** Favourites of the current profile were changed and not saved yet. */
  favoritesDirty: boolean
  /** Names of the application in front and of the one before. */
  currentApp: string | undefined
  previousApp: string | undefined
  /** What the browser in front shows, when that is known. */
  currentDomain: string | undefined
  installedAppNames: readonly string[]
  tryCommandHandlers: readonly TryCommand[]
  loadInstalledAppNamesHandler: (() => void) | null
  /** A text that is being generated on this computer, and how far that is. */
  phiNativeResult: string
  phiNativeStatus: string
}

interface FavoritesPayload {
  profileId: string
  /** By the ids of the macros. */
  favorites: Record<string, boolean>
}

export interface CurrentDeviceState extends CurrentDeviceValues {
  /** Binds the window to a device and its profile; false when it already was to just these. */
  updateDeviceState(device: UserDevice, profile: UserDeviceProfile | null): boolean
  resetCurrentProfile(): Promise<ApiResult<UserDevice>>
  /** Runs what the command means in the current profile, or in another one. */
  tryDeviceCommand(command: string, profile?: UserDeviceProfile | null): Promise<boolean>
  stopAllOutputs(): Promise<boolean>
  addTryCommandHandler(handler: TryCommand): void
  clearListeners(): void
  clearAll(): void
  toggleMacroFavorite(macroId: string): void
  getFavoritesPayload(): FavoritesPayload | null
  setFavoritesDirty(isDirty: boolean): void
  setPreviousProfileId(id: string | null): void
  setIsLoading(isLoading: boolean): void
  setInstalledAppNames(names: readonly string[]): void
  setCurrentDomain(domain: string | undefined): void
  updateAppTracking(currentApp?: string, previousApp?: string, currentDomain?: string): void
  setLoadInstalledAppNamesHandler(handler: (() => void) | null): void
  loadInstalledAppNames(): void
  setPhiNativeResult(text: string): void
  setPhiNativeStatus(status: string): void
  updatePhiResult(text: string): void
  resetPhiResult(): void
}

const nothing: CurrentDeviceValues = {
  device: undefined,
  id: undefined,
  deviceTypeId: undefined,
  currentProfile: null,
  previousProfileId: null,
  isLoading: false,
  errors: [],
  favoritesDirty: false,
  currentApp: undefined,
  previousApp: undefined,
  currentDomain: undefined,
  installedAppNames: [],
  tryCommandHandlers: [],
  loadInstalledAppNamesHandler: null,
  phiNativeResult: '',
  phiNativeStatus: '',
}

/** The one device that this window works with. */
export const useCurrentDeviceStore = create<CurrentDeviceState>()((set, get) => ({
  ...nothing,

  updateDeviceState(device, record) {
    const { device: held, currentProfile, favoritesDirty } = get()
    const { profile, isDirty } = withUnsavedStars(record)
    const isSameDevice = held?.id === device.id && held.modifiedDate === device.modifiedDate
    if (isSameDevice && isEqual(profile, currentProfile)) {
      if (isDirty !== favoritesDirty) set({ favoritesDirty: isDirty })
      return false
    }
    const deviceTypeId = device.device.deviceType?.id
    set({ device, id: device.id, deviceTypeId, currentProfile: profile, favoritesDirty: isDirty })
    if (profile) writeCopy(DEVICE_CURRENT_PROFILE, profile)
    else localStorage.removeItem(DEVICE_CURRENT_PROFILE)
    publish('currentDeviceUpdated', { profile })
    return true
  },

  async resetCurrentProfile() {
    const { id, device, currentProfile, updateDeviceState } = get()
    if (!id || !device) return ApiResult.Invalid('Device ID is not set')
    const choice = currentProfile?.isPublic ? { defaultProfileId: null } : { customProfileId: null }
    const result = await cloud().devices.updateDeviceProfile(id, choice)
    const changed =
      (result.resultType === 'Ok' && result.data) ||
      (currentProfile?.isPublic ? { ...device, defaultProfileId: null } : { ...device, currentProfile: null })
    // The list holds the device too, and would bring the profile back.
    useDeviceStore.getState().updateLocalDevice(changed)
    updateDeviceState(changed, null)
    return ApiResult.Ok(changed)
  },

  async tryDeviceCommand(command, profile = get().currentProfile) {
    const { id, device, tryCommandHandlers } = get()
    if (!command || !profile || !id || !device) return false
    for (const tryCommand of tryCommandHandlers) if (await tryCommand(command, profile)) return true
    return false
  },
  stopAllOutputs: () => get().tryDeviceCommand(StopAllOutputsCommand),
  addTryCommandHandler: (handler) => set({ tryCommandHandlers: [...get().tryCommandHandlers, handler] }),
  clearListeners: () => set({ tryCommandHandlers: [] }),

  clearAll() {
    localStorage.removeItem(DEVICE_CURRENT_PROFILE)
    forgetStars()
    set(nothing)
  },

  toggleMacroFavorite(macroId) {
    const { currentProfile } = get()
    if (!currentProfile?.configuration.macros) return
    const macros = currentProfile.configuration.macros.map((macro) =>
      macro.id === macroId ? { ...macro, isFavorite: !macro.isFavorite } : macro,
    )
    const configuration = { ...currentProfile.configuration, macros }
    const isFavorite = macros.some((macro) => macro.id === macroId && macro.isFavorite)
    if (currentProfile.id) noteStar(currentProfile.id, macroId, isFavorite)
    set({ currentProfile: { ...currentProfile, configuration }, favoritesDirty: true })
  },
  getFavoritesPayload() {
    const { currentProfile } = get()
    if (!currentProfile?.id) return null
    const marks = (currentProfile.configuration.macros ?? []).flatMap(({ id, isFavorite }) =>
      id ? [[id, isFavorite ?? false]] : [],
    )
    return { profileId: currentProfile.id, favorites: Object.fromEntries(marks) }
  },

  setFavoritesDirty: (favoritesDirty) => set({ favoritesDirty }),
  setPreviousProfileId: (previousProfileId) => set({ previousProfileId }),
  setIsLoading: (isLoading) => set({ isLoading }),
  setInstalledAppNames: (installedAppNames) => set({ installedAppNames }),
  setCurrentDomain: (currentDomain) => set({ currentDomain }),
  updateAppTracking: (currentApp, previousApp, currentDomain) =>
    set({ currentApp, previousApp, currentDomain }),
  setLoadInstalledAppNamesHandler: (loadInstalledAppNamesHandler) => set({ loadInstalledAppNamesHandler }),
  loadInstalledAppNames: () => get().loadInstalledAppNamesHandler?.(),
  setPhiNativeResult: (phiNativeResult) => set({ phiNativeResult }),
  setPhiNativeStatus: (phiNativeStatus) => set({ phiNativeStatus }),
  updatePhiResult: (text) => set({ phiNativeResult: get().phiNativeResult + text }),
  resetPhiResult: () => set({ phiNativeResult: '' }),
}))
