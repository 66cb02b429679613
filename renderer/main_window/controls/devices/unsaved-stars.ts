import { readCopy, writeCopy } from '#renderer/session'
import type { UserDeviceProfile } from '#shared/devices'
import { isRecord } from '#shared/lib'
import { UNSAVED_FAVORITES } from '#shared/session'

type Stars = Record<string, boolean>

const readStars = (): Record<string, unknown> => {
  const copy = readCopy(UNSAVED_FAVORITES)
  return isRecord(copy) ? copy : {}
}
const starsOf = (profileId: string): Stars => {
  const stars = readStars()[profileId]
  return isRecord(stars) ? (stars as Stars) : {}
}
const writeStars = (profileId: string, stars: Stars) => {
  const { [profileId]: _, ...others } = readStars()
  const hasStars = Object.keys(stars).length > 0
  writeCopy(UNSAVED_FAVORITES, hasStars ? { ...others, [profileId]: stars } : others)
}

/** Keeps a star on this computer until the account has it; for profiles of the catalogue that is for good. */
export const noteStar = (profileId: string, macroId: string, isFavorite: boolean): void =>
  writeStars(profileId, { ...starsOf(profileId), [macroId]: isFavorite })

export const hasUnsavedStars = (): boolean => Object.keys(readStars()).length > 0

export const forgetStars = (): void => localStorage.removeItem(UNSAVED_FAVORITES)

/** A profile as the account has it, with the stars that are still on their way there. */
export const withUnsavedStars = (
  profile: UserDeviceProfile | null,
): { profile: UserDeviceProfile | null; isDirty: boolean } => {
  const stars = profile?.id ? starsOf(profile.id) : {}
  if (!profile?.id || Object.keys(stars).length === 0) return { profile, isDirty: false }
  const left: Stars = {}
  const macros = (profile.configuration.macros ?? []).map((macro) => {
    const isFavorite = stars[macro.id ?? '']
    if (!macro.id || isFavorite === undefined || isFavorite === (macro.isFavorite ?? false)) return macro
    left[macro.id] = isFavorite
    return { ...macro, isFavorite }
  })
  if (Object.keys(left).length < Object.keys(stars).length) writeStars(profile.id, left)
  const isDirty = Object.keys(left).length > 0
  return {
    profile: isDirty ? { ...profile, configuration: { ...profile.configuration, macros } } : profile,
    isDirty,
  }
}
