import { create } from 'zustand'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { cloud, ListNews, writeCopy } from '#renderer/session'
import { ApiResult, type ControlList } from '#shared/cloud'
import {
  type AppInterfaceControlOverride,
  type CustomControl,
  type CustomControlGroup,
  type CustomControlOverride,
  GLOBAL_CONTROLS,
  getCustomControlModels,
  type Macro,
  type UserDevice,
} from '#shared/devices'
import { publish } from '#shared/events'
import { DefaultVoiceLocale, isLocale, type LocalePreferences, type VoiceLocale } from '#shared/localization'
import { CUSTOM_CONTROLS_STORAGE, OWN_PHRASES_LOCALE } from '#shared/session'
import {
  groupsHeardFor,
  macroOfSpokenControl,
  type PhraseSets,
  phraseSetsOf,
  withOwnPhrases,
} from './phrases.ts'
import { deviceGroup, globalGroup, readSnapshot, snapshotOf } from './snapshot.ts'

/** One phrase and the control that it fires. */
export interface CustomCommandEntry {
  value: string
  /** The control's id and name. */
  id: string
  name: string
  /** The device's id, or "global". */
  source: string
  deviceName: string
}

interface CustomControlsValues {
  /** One group for each device with controls, then the global one. Missing before the first load. */
  availableCustomControls: readonly CustomControlGroup[] | undefined
  /** Groups with controls that may serve as inputs of profiles. */
  profileCustomControls: readonly CustomControlGroup[]
  /** Controls that do something when they are said. */
  currentDeviceControls: { global: CustomControl[]; device: CustomControl[] }
  voicePausedCustomControls: ReadonlySet<string>
  voicePrefixCustomControls: ReadonlySet<string>
  dictationCustomControls: ReadonlySet<string>
  /** The language of the controls that are held. */
  customControlsLocale: VoiceLocale
  /** The language in which people speak the phrases of their own, until they have them reset for another one. */
  ownPhrasesLocale: VoiceLocale | null
  userLocale: VoiceLocale
  /** Asks for the built-in controls of this computer to be made anew. */
  resetDeviceControls: boolean
  isLoading: boolean
  errors: readonly string[]
}

export interface CustomControlsState extends CustomControlsValues {
  initializeFromRemote(preferences: LocalePreferences, virtualDeviceId?: string | null): Promise<ApiResult>
  initializeFromStorage(preferences: LocalePreferences): void
  addDeviceCustomControls(device: UserDevice): Promise<ApiResult>
  /** Brings the groups in line with the account's devices. */
  followDevices(devices: readonly UserDevice[]): Promise<void>
  setAvailableCustomControls(groups: readonly CustomControlGroup[]): void
  resetVoiceCustomControls(): void
  snapshotState(): void
  getDeviceCustomControls(deviceId: string): Promise<ApiResult<ControlList>>
  updateCustomUserDeviceControls(
    deviceId: string,
    controls: CustomControl[],
    locale: VoiceLocale,
  ): Promise<ApiResult>
  updateAppInterfaceControls(overrides: AppInterfaceControlOverride[]): Promise<ApiResult>
  updateDeviceCustomControls(deviceId: string, overrides: CustomControlOverride[]): Promise<ApiResult>
  /** Phrases that the account holds already. One without phrases gives a control its first ones back. */
  applyPhrases(deviceId: string, phrases: ReadonlyMap<string, readonly string[]>): void
  setResetDeviceControls(isWanted: boolean): void
  /** Brings every control to another language, but for the user's own phrases. */
  translateCustomControls(preferences: LocalePreferences): Promise<void>
  /** The same, though the user's own phrases may be lost. */
  resetCustomControls(preferences: LocalePreferences): Promise<void>
  /** Follows the device that the window works with. */
  updateCurrentDeviceControls(): void
  /** Each phrase that does something by itself. */
  getAllCustomCommandsMap(): ReadonlyMap<string, CustomCommandEntry>
  getFinalControlMacro(command: string): Macro | null
  getDeviceControlName(controlId: string): string | undefined
  clear(): void
}

const nothing: CustomControlsValues = {
  availableCustomControls: undefined,
  profileCustomControls: [],
  currentDeviceControls: { global: [], device: [] },
  voicePausedCustomControls: new Set(),
  voicePrefixCustomControls: new Set(),
  dictationCustomControls: new Set(),
  customControlsLocale: DefaultVoiceLocale,
  ownPhrasesLocale: null,
  userLocale: DefaultVoiceLocale,
  resetDeviceControls: false,
  isLoading: false,
  errors: [],
}

/** A device's controls as far as its record and its type tell them; null when there are none. */
const controlsOf = async (device: UserDevice, locale: VoiceLocale): Promise<CustomControl[] | null> => {
  const overrides = device.customDeviceTypeControlOverrides ?? []
  let controls = device.customControls ?? []
  const type = device.device.deviceType
  if (type && controls.length === 0 && overrides.length === 0) {
    const { data } = await cloud().controls.getDeviceTypeCustomControls(type.id, locale)
    controls = data?.controls.map((control) => ({ ...control, isDeviceTypeControl: true })) ?? []
  }
  return controls.length > 0 || overrides.length > 0 ? getCustomControlModels(controls, overrides) : null
}

/** The global controls take part in profiles as a whole, those of devices one by one. */
const profileGroupsOf = (groups: readonly CustomControlGroup[]): CustomControlGroup[] =>
  groups.flatMap((group) => {
    const controls = group.controls.filter(({ isProfileControl }) => isProfileControl)
    if (controls.length === 0) return []
    return [group.deviceId === GLOBAL_CONTROLS ? group : { ...group, controls }]
  })

/** Kept, since the language may be changed on another computer while this one is off. */
const knownPhrasesLocale = (spoken: VoiceLocale): VoiceLocale => {
  const known = localStorage.getItem(OWN_PHRASES_LOCALE)
  if (isLocale(known)) return known
  localStorage.setItem(OWN_PHRASES_LOCALE, spoken)
  return spoken
}

/** Named commands that work whatever profile is running: those of Norvanta and those of each device. */
export const useGlobalCustomControlsStore = create<CustomControlsState>()((set, get) => {
  const news = new ListNews()
  const setPhrases = ({ paused, prefix, dictation }: PhraseSets) => {
    set({
      voicePausedCustomControls: paused,
      voicePrefixCustomControls: prefix,
      dictationCustomControls: dictation,
    })
    publish('update-voice-dictation-controls', new Set(dictation))
  }
  const noteLanguageOfPhrases = (ownPhrasesLocale: VoiceLocale) => {
    localStorage.setItem(OWN_PHRASES_LOCALE, ownPhrasesLocale)
    set({ ownPhrasesLocale })
  }
  /** New groups, with everything that is derived from them, here and in storage. */
  const keep = (groups: readonly CustomControlGroup[]) => {
    // The first phrase that people choose will be in the language that they speak now.
    if (withOwnPhrases(groups).length === 0) noteLanguageOfPhrases(get().customControlsLocale)
    get().setAvailableCustomControls(groups)
    set({ profileCustomControls: profileGroupsOf(groups) })
    get().resetVoiceCustomControls()
    get().snapshotState()
  }
  const load = async (steps: (takeAgain: () => void) => Promise<ApiResult>): Promise<ApiResult> => {
    set({ isLoading: true, errors: [] })
    try {
      return await news.during(steps)
    } catch (error) {
      console.error('Error loading custom controls', error)
      set({ errors: [String(error)] })
      return ApiResult.Unexpected()
    } finally {
      set({ isLoading: false })
    }
  }
  const groupOf = (deviceId: string) =>
    get().availableCustomControls?.find((group) => group.deviceId === deviceId)
  /** Those that count while the window works with its device. */
  const groupsNow = (): CustomControlGroup[] =>
    groupsHeardFor(
      useCurrentDeviceStore.getState().id,
      useDeviceStore.getState().virtualDeviceId,
      get().availableCustomControls ?? [],
    )
  /** Gives the group's controls their first phrases back. */
  const forgetPhrases = ({ deviceId, controls }: CustomControlGroup): Promise<ApiResult> =>
    deviceId === GLOBAL_CONTROLS
      ? get().updateAppInterfaceControls(
          controls.map(({ id }) => ({ appInterfaceControlId: id, commands: [] })),
        )
      : get().updateDeviceCustomControls(
          deviceId,
          controls.map(({ id }) => ({ deviceTypeCustomControlId: id, commands: [] })),
        )
  const replaceControls = (deviceId: string, change: (controls: CustomControl[]) => CustomControl[]) => {
    const groups = get().availableCustomControls
    // News may come before the controls themselves, which are still kept on this computer.
    if (!groups) return
    keep(
      groups.map((group) =>
        group.deviceId === deviceId ? { ...group, controls: change(group.controls) } : group,
      ),
    )
  }

  return {
    ...nothing,

    initializeFromRemote({ defaultVoiceLocale: locale }, virtualDeviceId) {
      set({
        userLocale: locale,
        customControlsLocale: locale,
        ownPhrasesLocale: knownPhrasesLocale(locale),
      })
      return load(async (takeAgain) => {
        const { controls: client } = cloud()
        const groupFor = async (device: UserDevice): Promise<CustomControlGroup[]> => {
          const isOwn = device.id === virtualDeviceId
          const own = isOwn ? await client.getDeviceCustomControls(device.id, locale) : null
          const controls = own?.data?.controls ?? (await controlsOf(device, locale))
          return controls ? [deviceGroup(device, controls)] : []
        }
        const devices = useDeviceStore.getState().devices.filter(({ isVerified }) => isVerified !== false)
        const [globals, groupsFound] = await Promise.all([
          client.getUserAppInterfaceControls(locale),
          Promise.all(devices.map(groupFor)),
        ])
        const groups = groupsFound.flat()
        // Without an answer the last ones still work.
        const globalControls =
          globals.data?.controls ??
          groupOf(GLOBAL_CONTROLS)?.controls ??
          readSnapshot()?.available.find(({ deviceId }) => deviceId === GLOBAL_CONTROLS)?.controls
        keep(globalControls ? [...groups, globalGroup(globalControls)] : groups)
        takeAgain()
        return globals.resultType === 'Ok' ? ApiResult.Ok(true) : globals
      })
    },

    addDeviceCustomControls: (device) =>
      load(async () => {
        const controls = await controlsOf(device, get().customControlsLocale)
        if (controls && !groupOf(device.id))
          keep([...(get().availableCustomControls ?? []), deviceGroup(device, controls)])
        return ApiResult.Ok(true)
      }),

    initializeFromStorage({ defaultVoiceLocale }) {
      try {
        const snapshot = readSnapshot()
        if (!snapshot) return
        const storedOf = (id: string) => snapshot.available.find(({ deviceId }) => deviceId === id)?.controls
        const groups = useDeviceStore.getState().devices.flatMap((device) => {
          const controls = storedOf(device.id)
          return controls ? [deviceGroup(device, controls)] : []
        })
        const globals = storedOf(GLOBAL_CONTROLS)
        get().setAvailableCustomControls(globals ? [...groups, globalGroup(globals)] : groups)
        set({ profileCustomControls: snapshot.profile, customControlsLocale: defaultVoiceLocale, errors: [] })
        setPhrases({
          paused: new Set(snapshot.paused),
          prefix: new Set(snapshot.prefix),
          dictation: new Set(snapshot.dictation),
        })
      } catch {
        set({ errors: ['Failed to parse custom controls from local storage.'] })
      }
    },

    async followDevices(devices) {
      if (!get().availableCustomControls) return
      const current = devices.filter(({ isVerified }) => isVerified !== false)
      const missing = current.filter(({ id }) => !groupOf(id))
      const added = await Promise.all(
        missing.map(async (device) => {
          const { data } = await get().getDeviceCustomControls(device.id)
          return data ? [deviceGroup(device, data.controls)] : []
        }),
      )
      // Read again: other changes may have come while the cloud answered.
      const groups = get().availableCustomControls ?? []
      const kept = groups.filter(
        ({ deviceId }) => deviceId === GLOBAL_CONTROLS || current.some(({ id }) => id === deviceId),
      )
      const isNew = ({ deviceId }: CustomControlGroup) => !groupOf(deviceId)
      const next = [...kept, ...added.flat().filter(isNew)]
      if (next.length !== groups.length || kept.length !== groups.length) keep(next)
    },

    setAvailableCustomControls(availableCustomControls) {
      set({ availableCustomControls })
      get().updateCurrentDeviceControls()
    },
    resetVoiceCustomControls: () => setPhrases(phraseSetsOf(get().availableCustomControls ?? [])),
    snapshotState() {
      const state = get()
      const sets = {
        paused: state.voicePausedCustomControls,
        prefix: state.voicePrefixCustomControls,
        dictation: state.dictationCustomControls,
      }
      writeCopy(
        CUSTOM_CONTROLS_STORAGE,
        snapshotOf(state.availableCustomControls ?? [], state.profileCustomControls, sets),
      )
    },

    getDeviceCustomControls: (deviceId) =>
      cloud().controls.getDeviceCustomControls(deviceId, get().customControlsLocale),

    async updateCustomUserDeviceControls(deviceId, controls, locale) {
      const device = useDeviceStore.getState().getLocalDevice(deviceId)
      if (!device) return ApiResult.NotFound()
      if (groupOf(deviceId)) replaceControls(deviceId, () => controls)
      else keep([deviceGroup(device, controls), ...(get().availableCustomControls ?? [])])
      return cloud().controls.updateCustomUserDeviceControls(deviceId, controls, locale)
    },
    async updateAppInterfaceControls(overrides) {
      const result = await cloud().controls.updateAppInterfaceControls(overrides)
      if (result.resultType === 'Ok')
        get().applyPhrases(
          GLOBAL_CONTROLS,
          new Map(overrides.map(({ appInterfaceControlId, commands }) => [appInterfaceControlId, commands])),
        )
      return result
    },
    async updateDeviceCustomControls(deviceId, overrides) {
      const result = await cloud().controls.updateDeviceCustomControls(deviceId, overrides)
      if (result.resultType === 'Ok')
        get().applyPhrases(
          deviceId,
          new Map(
            overrides.map(({ deviceTypeCustomControlId, commands }) => [deviceTypeCustomControlId, commands]),
          ),
        )
      return result
    },
    applyPhrases: (deviceId, phrases) =>
      news.take(() =>
        replaceControls(deviceId, (controls) =>
          controls.map((control) => {
            const own = phrases.get(control.id)
            if (!own) return control
            return { ...control, commands: [...(own.length > 0 ? own : (control.defaultCommands ?? []))] }
          }),
        ),
      ),

    setResetDeviceControls: (resetDeviceControls) => set({ resetDeviceControls }),
    async translateCustomControls(preferences) {
      const { virtualDeviceId } = useDeviceStore.getState()
      const { customControlsLocale } = get()
      const { resultType, errors } = await get().initializeFromRemote(preferences, virtualDeviceId)
      if (resultType !== 'Ok') {
        // They are still in the old language, and the person can try again.
        set({ customControlsLocale })
        throw new Error(errors.join(', '))
      }
    },
    async resetCustomControls(preferences) {
      await get().translateCustomControls(preferences)
      // Those of this computer are made anew.
      const { virtualDeviceId } = useDeviceStore.getState()
      const others = withOwnPhrases(get().availableCustomControls).filter(
        ({ deviceId }) => deviceId !== virtualDeviceId,
      )
      const results = await Promise.all(others.map(forgetPhrases))
      const failure = results.find(({ resultType }) => resultType !== 'Ok')
      if (failure) throw new Error(failure.errors.join(', '))
      noteLanguageOfPhrases(preferences.defaultVoiceLocale)
      set({ resetDeviceControls: true })
    },

    updateCurrentDeviceControls() {
      const controlsOfAll = (isGlobal: boolean) =>
        groupsNow().flatMap(({ deviceId, controls }) =>
          (deviceId === GLOBAL_CONTROLS) === isGlobal ? controls : [],
        )
      set({ currentDeviceControls: { global: controlsOfAll(true), device: controlsOfAll(false) } })
    },

    getAllCustomCommandsMap: () =>
      new Map(
        (get().availableCustomControls ?? []).flatMap(({ deviceId: source, name: deviceName, controls }) =>
          controls.flatMap(({ id, name, commands, isPrefixVoiceCommand }) =>
            // "Click" alone is another phrase than "click" with a name.
            (isPrefixVoiceCommand ? [] : commands).map((value): [string, CustomCommandEntry] => [
              `${source}/${id}/${value}`,
              { value, id, name, source, deviceName },
            ]),
          ),
        ),
      ),
    getFinalControlMacro: (command) => macroOfSpokenControl(command, groupsNow()),
    getDeviceControlName: (controlId) =>
      get()
        .availableCustomControls?.flatMap(({ controls }) => controls)
        .find(({ id }) => id === controlId)?.name,

    clear() {
      localStorage.removeItem(CUSTOM_CONTROLS_STORAGE)
      set(nothing)
    },
  }
})
