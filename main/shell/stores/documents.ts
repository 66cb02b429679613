import type { OrganizationMembership } from '#shared/cloud'
import type { UserDevice, UserDeviceProfile } from '#shared/devices'
import type { UserAuthData } from '#shared/ipc'
import { isRecord } from '#shared/lib'
import type { LocalePreferences } from '#shared/localization'
import type { LocalAppSettings } from '#shared/settings'

/** The desktop's own device in the account, with the token for its real-time connection. */
export interface VirtualDeviceData {
  readonly device: UserDevice | null
  readonly token: string | null
}

/** What was transcribed; the other fields are the producer's. */
export interface Transcription {
  id: string
  modifiedDate?: string
  [field: string]: unknown
}

/** Every document of the store by its key. What a file holds may come from an older version. */
export interface Documents {
  appSettings: Partial<LocalAppSettings>
  localePreferences: Partial<LocalePreferences>
  deviceProfiles: readonly UserDeviceProfile[]
  userDevices: readonly UserDevice[]
  userVirtualDevice: VirtualDeviceData
  organizationMemberships: readonly OrganizationMembership[]
  userAuthData: UserAuthData | null
  transcriptionHistory: readonly Transcription[]
}

type Check<Document> = (value: unknown) => value is Document

const isRecordList = (value: unknown): value is Record<string, unknown>[] =>
  Array.isArray(value) && value.every(isRecord)
const hasIds = (value: unknown): value is { id: string }[] =>
  isRecordList(value) && value.every(({ id }) => typeof id === 'string')
const isDeviceList = (value: unknown): value is UserDevice[] =>
  isRecordList(value) && value.every(({ id, device }) => typeof id === 'string' && isRecord(device))
const isMembershipList = (value: unknown): value is OrganizationMembership[] =>
  isRecordList(value) && value.every(({ organization }) => isRecord(organization))
const isProfileList = (value: unknown): value is UserDeviceProfile[] =>
  isRecordList(value) && value.every(({ configuration }) => isRecord(configuration))

/** What a file must hold to be that document at all; a reader overlays single fields on its defaults. */
export const documentChecks: { readonly [Key in keyof Documents]: Check<Documents[Key]> } = {
  appSettings: isRecord,
  localePreferences: isRecord,
  deviceProfiles: isProfileList,
  userDevices: isDeviceList,
  organizationMemberships: isMembershipList,
  userVirtualDevice: (value): value is VirtualDeviceData =>
    isRecord(value) &&
    (value.device === null || isDeviceList([value.device])) &&
    (value.token === null || typeof value.token === 'string'),
  userAuthData: (value): value is UserAuthData | null =>
    value === null ||
    (isRecord(value) &&
      [value.access_token, value.refresh_token].every((token) => typeof token === 'string')),
  transcriptionHistory: hasIds,
}
