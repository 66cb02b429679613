/** The group and the device type of controls that belong to the desktop application itself. */
export const GLOBAL_CONTROLS = 'global'

/** A named command that works whatever profile is running. */
export interface CustomControl {
  id: string
  name: string
  description?: string | null
  /** The input commands that fire it now. */
  commands: string[]
  /** Those it comes with. */
  defaultCommands?: string[] | null
  /** Free text follows the spoken command and becomes the control's argument. */
  isPrefixVoiceCommand?: boolean | null
  allowWhenVoicePaused?: boolean | null
  allowWhenDictating?: boolean | null
  /** May serve as an input inside profiles. */
  isProfileControl?: boolean | null
  /** Set by the windows on controls that they fetched for a device type. */
  isDeviceTypeControl?: boolean | null
  /** Kept for old profiles and offered no more. */
  isDeprecated?: boolean | null
}

/** The user's own commands for a control of a device. */
export interface CustomControlOverride {
  deviceTypeCustomControlId: string
  commands: string[]
}

/** The user's own commands for a global control. */
export interface AppInterfaceControlOverride {
  appInterfaceControlId: string
  commands: string[]
}

export interface CustomControlGroup {
  /** A device's id or "global". */
  deviceId: string
  deviceTypeId: string
  name: string
  isPrivate?: boolean | null
  controls: CustomControl[]
}

/** Those that listen to people: Norvanta's own, and those of devices. Without a type a device hears nobody. */
export const spokenGroups = (groups: readonly CustomControlGroup[] = []) => ({
  global: groups.find(({ deviceId }) => deviceId === GLOBAL_CONTROLS),
  ofDevices: groups.filter(({ deviceId, deviceTypeId }) => deviceId !== deviceTypeId),
})

/** The controls as they work now: each with its own commands unless the user gave it others. */
export const getCustomControlModels = (
  controls: readonly CustomControl[],
  overrides: readonly CustomControlOverride[],
): CustomControl[] =>
  controls.map((control) => {
    const changed = overrides.findLast(
      ({ deviceTypeCustomControlId: id, commands }) => id === control.id && commands.length > 0,
    )
    return { ...control, commands: [...(changed?.commands ?? control.defaultCommands ?? [])] }
  })
