import type { CustomControl, CustomControlGroup, UserDevice } from '#shared/devices'
import { GLOBAL_CONTROLS } from '#shared/devices'
import { CUSTOM_CONTROLS_STORAGE } from '#shared/session'
import type { PhraseSets } from './phrases.ts'

/** The controls as they are kept on this computer. */
export interface CustomControlsSnapshot {
  available: Pick<CustomControlGroup, 'deviceId' | 'controls'>[]
  profile: CustomControlGroup[]
  paused: string[]
  prefix: string[]
  dictation: string[]
}

/** Null when there is none. Fails when it can't be read. */
export const readSnapshot = (): CustomControlsSnapshot | null => {
  const text = localStorage.getItem(CUSTOM_CONTROLS_STORAGE)
  if (text === null) return null
  const { available, profile, paused, prefix, dictation } = JSON.parse(text)
  if (!Array.isArray(available)) throw new Error('The controls are missing')
  return {
    available,
    profile: profile ?? [],
    paused: paused ?? [],
    prefix: prefix ?? [],
    dictation: dictation ?? [],
  }
}

export const snapshotOf = (
  available: readonly CustomControlGroup[],
  profile: readonly CustomControlGroup[],
  { paused, prefix, dictation }: PhraseSets,
): CustomControlsSnapshot => ({
  available: [...available],
  profile: [...profile],
  paused: [...paused],
  prefix: [...prefix],
  dictation: [...dictation],
})

export const globalGroup = (controls: CustomControl[]): CustomControlGroup => ({
  deviceId: GLOBAL_CONTROLS,
  deviceTypeId: GLOBAL_CONTROLS,
  name: 'Norvanta',
  isPrivate: false,
  controls,
})

export const deviceGroup = (
  { id, nameOverride, device }: UserDevice,
  controls: CustomControl[],
): CustomControlGroup => ({
  deviceId: id,
  deviceTypeId: device.deviceType?.id ?? id,
  name: nameOverride || device.name,
  isPrivate: device.deviceType?.isPrivate,
  controls,
})
