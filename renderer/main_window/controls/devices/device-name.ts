import type { UserDevice } from '#shared/devices'

/** The name that people gave a device, or else the one that it came with. */
export const displayNameOf = (device: UserDevice | undefined): string =>
  device?.nameOverride?.trim() || device?.device.name || '-'
