import type { UserDevice } from '#shared/devices'
import { i18n } from '#shared/localization'
import { useDeviceStore } from './device-store.ts'

/** Whether this is the computer in front of the person, and nobody has given it a name yet. */
export const isUnnamedComputer = (device: UserDevice | undefined): boolean =>
  !device?.nameOverride?.trim() && device?.id === useDeviceStore.getState().virtualDeviceId

/**
 * The name that people gave a device, or else the one that it came with. Those of computers are for networks, such
 * as "DESKTOP-7F3A", so that the person's own is called "This computer" until it has a better one.
 */
export const displayNameOf = (device: UserDevice | undefined): string => {
  if (!device) return '-'
  if (isUnnamedComputer(device)) return i18n.t('common:home.connection')
  return device.nameOverride?.trim() || device.device.name || '-'
}
