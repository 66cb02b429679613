import { z } from 'zod'
import type { DesktopRegistration, DeviceRegistration } from '#shared/cloud'
import {
  type CustomControl,
  type CustomControlOverride,
  type DeviceChanges,
  type DeviceProfileChoice,
  defaultExpressionSettings,
  defaultGenAISettings,
  getCustomControlModels,
  TavicorDesktopVirtualDeviceTypeId,
  type UserDevice,
} from '#shared/devices'
import { createUUID, withChanges } from '#shared/lib'
import type { VoiceLocale } from '#shared/localization'
import type { Presence } from '../presence/index.ts'
import type { Profiles } from '../profiles/index.ts'
import type { User } from '../session/index.ts'
import { type Collection, laterDate, type Store } from '../store/index.ts'
import { deviceTypeOf, typeControls } from './device-types.ts'

export const controlList = z.array(
  z.looseObject({ id: z.string(), name: z.string(), commands: z.array(z.string()) }),
) as unknown as z.ZodType<CustomControl[]>
export const overrideList: z.ZodType<CustomControlOverride[]> = z.array(
  z.object({ deviceTypeCustomControlId: z.string(), commands: z.array(z.string()) }),
)

const deviceSchema = z.object({
  id: z.string(),
  accountId: z.string(),
  hardwareId: z.string(),
  deviceTypeId: z.string().default(TavicorDesktopVirtualDeviceTypeId),
  name: z.string(),
  platform: z.enum(['generic', 'Windows', 'MacOS']),
  /** Somebody signed out on it: it is out of the account until they come back. */
  isDisabled: z.boolean(),
  /** Part of the device's tokens; a new one makes the old ones worthless. */
  tokenKey: z.string(),
  modifiedDate: z.string(),
  defaultProfileId: z.string().nullable(),
  customProfileId: z.string().nullable(),
  customControls: controlList,
  overrides: overrideList,
  /** Whatever else the device's owner sent, also what nobody here knows. */
  settings: z.looseObject({}),
})

export type StoredDevice = z.infer<typeof deviceSchema>

interface DevicesParts {
  readonly clock: () => number
  readonly presence: Presence
  readonly profiles: Profiles
  readonly localeOf: (accountId: string) => VoiceLocale
}

const firstSettings = {
  expressionSettings: defaultExpressionSettings,
  genAISettings: defaultGenAISettings,
  isNLUCommandsEnabled: true,
  isOptimisticVoiceModel: false,
  isEnhancedDictation: false,
  isAutoListen: false,
  isAutoProfileSwitchingEnabled: false,
}

/** The devices of all accounts. Every change is told to the account's other devices. */
export class Devices {
  readonly #records: Collection<StoredDevice>
  readonly #parts: DevicesParts

  private constructor(records: Collection<StoredDevice>, parts: DevicesParts) {
    this.#records = records
    this.#parts = parts
    const { presence, profiles } = parts
    presence.onDeviceChange((accountId, id) => void this.#connectionChanged(accountId, id))
    // Devices carry their profile whole, so a changed one changes them too.
    profiles.onChange(async (accountId, profileId) => {
      for (const device of this.#of(accountId))
        if (device.customProfileId === profileId) await this.#change({ accountId }, device.id, () => ({}))
    })
  }

  static async open(store: Store, parts: DevicesParts): Promise<Devices> {
    return new Devices(await store.collection('devices', deviceSchema), parts)
  }

  of(accountId: string): UserDevice[] {
    return this.#of(accountId).map((device) => this.#recordOf(device))
  }

  /** A device while it is in the account. */
  get(accountId: string, id: string): StoredDevice | null {
    const device = this.find(id)
    return device?.accountId === accountId ? device : null
  }

  find(id: string): StoredDevice | null {
    const device = this.#records.get(id)
    return device && !device.isDisabled ? device : null
  }

  /** The device of a computer or another thing: the one that it had before, or a new one. */
  async register(
    user: User,
    registration: DesktopRegistration | DeviceRegistration,
    firstProfileId: string | null,
  ): Promise<StoredDevice> {
    const { clock, presence } = this.#parts
    const { hardwareId, name, platform } = registration
    const { device, news } = await this.#records.change((devices) => {
      const known = [...devices.values()].find(
        (other) => other.accountId === user.accountId && other.hardwareId === hardwareId,
      )
      const isSame = known && !known.isDisabled && known.name === name && known.platform === platform
      if (isSame) return { device: known, news: null }
      const next: StoredDevice = {
        id: createUUID(),
        accountId: user.accountId,
        hardwareId,
        deviceTypeId:
          'deviceTypeId' in registration ? registration.deviceTypeId : TavicorDesktopVirtualDeviceTypeId,
        tokenKey: createUUID(),
        defaultProfileId: null,
        customProfileId: firstProfileId,
        customControls: [],
        overrides: [],
        settings: firstSettings,
        ...known,
        name,
        platform,
        isDisabled: false,
        modifiedDate: laterDate(known?.modifiedDate, clock()),
      }
      devices.set(next.id, next)
      const isThere = known && !known.isDisabled
      return { device: next, news: isThere ? ('DeviceUpdated' as const) : ('DeviceAdded' as const) }
    })
    if (news) presence.tell(user, news, this.#recordOf(device))
    return device
  }

  /** Takes what the owner may set; the rest is the cloud's own or has calls of its own. */
  update(user: User, id: string, changes: DeviceChanges): Promise<UserDevice | null> {
    return this.#change(user, id, ({ settings }) => ({
      settings: withChanges(settings, settingsOf(changes)),
    }))
  }

  chooseProfile(user: User, id: string, choice: DeviceProfileChoice): Promise<UserDevice | null> {
    const { defaultProfileId, customProfileId } = choice
    return this.#change(user, id, () => ({
      ...(defaultProfileId !== undefined && { defaultProfileId }),
      ...(customProfileId !== undefined && { customProfileId }),
      // An own profile hides the public one, so choosing a public one has to clear it.
      ...(defaultProfileId && { customProfileId: null }),
    }))
  }

  /** What a device can do, in this language and with the phrases that its user gave it. */
  controlsOf(
    { deviceTypeId, customControls, overrides }: StoredDevice,
    locale: VoiceLocale,
  ): CustomControl[] {
    const ofType = typeControls(deviceTypeId, locale)
    return ofType.length > 0 ? getCustomControlModels(ofType, overrides) : customControls
  }

  /** The controls that a desktop made itself, with the phrases that its user gave them. */
  setControls(user: User, id: string, customControls: CustomControl[]): Promise<UserDevice | null> {
    return this.#change(user, id, (device) => ({
      customControls,
      overrides: [
        ...without(
          device.overrides,
          customControls.map((control) => control.id),
        ),
        ...customControls.filter(hasOwnPhrases).map(overrideOf),
      ],
    }))
  }

  /** Overrides that aren't named stay; one without phrases gives a control its first ones back. */
  async setOverrides(user: User, id: string, changed: CustomControlOverride[]): Promise<UserDevice | null> {
    const ids = changed.map((override) => override.deviceTypeCustomControlId)
    const updated = await this.#change(user, id, (device) => {
      const overrides = [
        ...without(device.overrides, ids),
        ...changed.filter(({ commands }) => commands.length > 0),
      ]
      return { overrides, customControls: getCustomControlModels(device.customControls, overrides) }
    })
    if (updated)
      this.#parts.presence.tell(user, 'DeviceCustomControlsUpdated', { deviceId: id, overrides: changed })
    return updated
  }

  /** Takes a computer out of the account; its settings wait for the next sign-in on it. */
  async disable(user: User, id: string): Promise<boolean> {
    const isDone = await this.#records.change((devices) => {
      const device = devices.get(id)
      if (device?.accountId !== user.accountId) return false
      devices.set(id, { ...device, isDisabled: true, tokenKey: createUUID() })
      return true
    })
    if (isDone) this.#removed(user, id)
    return isDone
  }

  async delete(user: User, id: string): Promise<boolean> {
    const isDone = await this.#records.change(
      (devices) => devices.get(id)?.accountId === user.accountId && devices.delete(id),
    )
    if (isDone) this.#removed(user, id)
    return isDone
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((devices) => {
      for (const device of devices.values()) if (device.accountId === accountId) devices.delete(device.id)
    })
  }

  #of(accountId: string): StoredDevice[] {
    return this.#records.filter((device) => device.accountId === accountId && !device.isDisabled)
  }

  #removed(user: User, id: string): void {
    this.#parts.presence.tell(user, 'DeviceDeleted', id)
    this.#parts.presence.dismiss(id)
  }

  async #connectionChanged(accountId: string, id: string): Promise<void> {
    try {
      await this.#change({ accountId }, id, () => ({}))
    } catch (error) {
      console.error('A connection could not be noted:', error)
    }
  }

  async #change(
    by: { readonly accountId: string; readonly sessionId?: string },
    id: string,
    changesOf: (device: StoredDevice) => Partial<StoredDevice>,
  ): Promise<UserDevice | null> {
    const { clock, presence } = this.#parts
    const changed = await this.#records.change((devices) => {
      const device = devices.get(id)
      if (!device || device.isDisabled || device.accountId !== by.accountId) return null
      const next = { ...device, ...changesOf(device), modifiedDate: laterDate(device.modifiedDate, clock()) }
      devices.set(id, next)
      return next
    })
    if (!changed) return null
    const record = this.#recordOf(changed)
    presence.tell(by, 'DeviceUpdated', record)
    return record
  }

  #recordOf(device: StoredDevice): UserDevice {
    const { id, name, platform, modifiedDate, overrides, accountId } = device
    const currentProfile = this.#parts.profiles.get(accountId, device.customProfileId)
    return {
      ...device.settings,
      id,
      device: {
        id,
        name,
        modifiedDate,
        deviceType: deviceTypeOf(device.deviceTypeId),
      },
      isConnected: this.#parts.presence.isConnected(id),
      isVerified: true,
      modifiedDate,
      platform,
      currentProfile,
      defaultProfileId: device.defaultProfileId,
      // Without phrases of their own people ask for those of the type, in the language that they need.
      customControls:
        overrides.length > 0
          ? this.controlsOf(device, this.#parts.localeOf(accountId))
          : device.customControls,
      customDeviceTypeControlOverrides: overrides,
    }
  }
}

const hasOwnPhrases = ({ commands, defaultCommands }: CustomControl): boolean =>
  commands.join('\n') !== (defaultCommands ?? []).join('\n')

const overrideOf = ({ id, commands }: CustomControl): CustomControlOverride => ({
  deviceTypeCustomControlId: id,
  commands,
})

const without = (overrides: readonly CustomControlOverride[], ids: readonly string[]) =>
  overrides.filter((override) => !ids.includes(override.deviceTypeCustomControlId))

const settingsOf = (changes: DeviceChanges): StoredDevice['settings'] => {
  const {
    id: _id,
    device: _device,
    isConnected: _isConnected,
    isVerified: _isVerified,
    modifiedDate: _modifiedDate,
    platform: _platform,
    currentProfile: _currentProfile,
    defaultProfileId: _defaultProfileId,
    customControls: _customControls,
    customDeviceTypeControlOverrides: _overrides,
    isMicrophoneRunning: _isMicrophoneRunning,
    isCameraRunning: _isCameraRunning,
    isHotkeysRunning: _isHotkeysRunning,
    ...settings
  } = changes as Partial<UserDevice>
  return settings
}
