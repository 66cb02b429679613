import type { AssociatedProfile } from '#renderer/controls/profiles'
import { isSameAppName, looseMatchAppName, matchAppName } from '#shared/app-names'
import type { DevicePlatform } from '#shared/devices'

type Names = readonly string[]

/**
 * The program, as profiles name it, that an application in front stands for. The name under which it is
 * installed helps when its process is called otherwise.
 */
export const resolveAssociatedAppName = (
  appName: string,
  associated: Names,
  installed: Names,
): string | null => {
  const throughInstalled = (name: string | null) => (name === null ? null : matchAppName(name, associated))
  return (
    matchAppName(appName, associated) ??
    throughInstalled(matchAppName(appName, installed)) ??
    looseMatchAppName(appName, associated) ??
    throughInstalled(looseMatchAppName(appName, installed))
  )
}

/** An own profile before a public one, and the one changed last before the others. */
export const pickAssociatedProfile = (
  appName: string,
  programs: ReadonlyMap<string, readonly AssociatedProfile[]>,
  platform: DevicePlatform,
): AssociatedProfile | undefined => {
  const sameNames = [...programs.keys()].filter((name) => name !== appName && isSameAppName(appName, name))
  const profiles = [appName, ...sameNames]
    .flatMap((name) => programs.get(name) ?? [])
    .filter((profile) => !profile.platform || ['generic', platform].includes(profile.platform))
  return profiles.find(({ isPublic }) => !isPublic) ?? profiles[0]
}
