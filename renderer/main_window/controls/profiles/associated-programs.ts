import type { UserDeviceProfile } from '#shared/devices'

export interface AssociatedProfile extends Pick<UserDeviceProfile, 'name' | 'isPublic' | 'platform'> {
  id: string
}

/** For each program the profiles that name it, the one changed last first. */
export const associatedProgramsOf = (
  profiles: readonly UserDeviceProfile[],
): ReadonlyMap<string, readonly AssociatedProfile[]> => {
  const programs = new Map<string, AssociatedProfile[]>()
  const newestFirst = profiles.toSorted((a, b) => (b.modifiedDate ?? '').localeCompare(a.modifiedDate ?? ''))
  for (const { id, name, isPublic, platform, configuration } of newestFirst) {
    if (!id) continue
    for (const program of configuration.associatedPrograms ?? []) {
      const key = program.trim().toLowerCase()
      if (key) programs.set(key, [...(programs.get(key) ?? []), { id, name, isPublic, platform }])
    }
  }
  return programs
}
