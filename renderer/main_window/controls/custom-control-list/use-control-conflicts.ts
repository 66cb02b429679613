import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { type CommandReference, useProfileCommands } from '#renderer/controls/profiles'
import { useCurrentUserStore } from '#renderer/session'
import { GLOBAL_CONTROLS } from '#shared/devices'

/** A phrase of a custom control that a profile of the user's uses as well. */
export interface ControlConflict {
  value: string
  controlId: string
  controlName: string
  /** "global" for a control of Norvanta. */
  deviceId: string
  profileId: string
  /** Where the profile uses it. */
  profileSource: CommandReference['source']
  profileName: string
  macroOrKeyId: string
}

interface ControlConflicts {
  deviceIntersectionMap: ReadonlyMap<string, readonly ControlConflict[]>
  globalIntersections: readonly ControlConflict[]
}

/** Which phrases fire two things, for people who want to be warned of that. */
export const useControlConflicts = (): ControlConflicts => {
  const isOptedOut = useCurrentUserStore(
    ({ currentUser }) => currentUser?.userPreferences.isWarningConflictIndicatorsOptOut,
  )
  useGlobalCustomControlsStore((state) => state.availableCustomControls)
  const uses = useProfileCommands().getAllProfileCommandsMap()
  const ofDevices = new Map<string, ControlConflict[]>()
  if (!isOptedOut)
    for (const entry of useGlobalCustomControlsStore.getState().getAllCustomCommandsMap().values()) {
      const value = entry.value.trim().toLowerCase()
      const conflicts = (uses.get(value) ?? []).map((use) => ({
        value,
        controlId: entry.id,
        controlName: entry.name,
        deviceId: entry.source,
        profileId: use.id,
        profileSource: use.source,
        profileName: use.name,
        macroOrKeyId: use.macroOrKeyId,
      }))
      if (conflicts.length > 0)
        ofDevices.set(entry.source, [...(ofDevices.get(entry.source) ?? []), ...conflicts])
    }
  const globalIntersections = ofDevices.get(GLOBAL_CONTROLS) ?? []
  ofDevices.delete(GLOBAL_CONTROLS)
  return { deviceIntersectionMap: ofDevices, globalIntersections }
}
