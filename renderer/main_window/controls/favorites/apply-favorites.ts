import type { PanelFavorites, ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { DefaultVoiceLocale } from '#shared/localization'

/** By the ids of the macros. */
export type Favorites = PanelFavorites['favorites']

/** A copy of the profile with these stars; macros that aren't named keep theirs. */
export const applyFavoritesToProfile = (
  profile: UserDeviceProfile,
  favorites: Favorites,
): UserDeviceProfile => {
  const copy = structuredClone(profile)
  copy.configuration.macros = (copy.configuration.macros ?? []).map((macro) =>
    macro.id && Object.hasOwn(favorites, macro.id) ? { ...macro, isFavorite: favorites[macro.id] } : macro,
  )
  return copy
}

/** Only the stars that the profile doesn't have like this. */
export const changedFavorites = (profile: UserDeviceProfile, favorites: Favorites): Favorites =>
  Object.fromEntries(
    (profile.configuration.macros ?? []).flatMap(({ id = '', isFavorite }) => {
      const wanted = favorites[id]
      return wanted === undefined || wanted === Boolean(isFavorite) ? [] : [[id, wanted]]
    }),
  )

export const favoritesDifferFromProfile = (profile: UserDeviceProfile, favorites: Favorites): boolean =>
  Object.keys(changedFavorites(profile, favorites)).length > 0

export const buildFavoritesUpdateModel = (
  profile: UserDeviceProfile,
  favorites: Favorites,
): ProfileUpdateModel => ({
  name: profile.name,
  description: profile.description ?? '',
  profileType: profile.profileType ?? 'Default',
  configuration: applyFavoritesToProfile(profile, favorites).configuration,
  defaultLocale: profile.defaultLocale ?? DefaultVoiceLocale,
  originatedByProfileId: profile.originatedByProfileId,
  platform: profile.platform ?? 'generic',
  interests: profile.interests ?? [],
  ...(profile.organizationId && { organizationId: profile.organizationId }),
})
