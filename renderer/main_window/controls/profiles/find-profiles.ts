import type { DevicePlatform, UserDeviceProfile } from '#shared/devices'
import { i18n, type VoiceLocale } from '#shared/localization'

/** An own profile may be called like a public one; this tells them apart. */
export const getIndicatorName = (name: string, isPublic: boolean | null | undefined): string =>
  isPublic ? name : i18n.t('common:profile.custom', { name })

export interface ProfileFilter {
  query: string
  /** "generic" lets every profile through. */
  platform: DevicePlatform | ''
  locale: VoiceLocale
  interest?: string
}

const isForPlatform = (profile: UserDeviceProfile, platform: string): boolean => {
  const own = profile.platform?.toLowerCase() || 'generic'
  return platform === '' || platform === 'generic' || own === 'generic' || own === platform
}

/** Of the translations of one profile, that in the user's language, or else the group's own choice. */
const isBestTranslation = (profile: UserDeviceProfile, locale: VoiceLocale): boolean => {
  if (!profile.deviceProfileGroupId || profile.defaultLocale === locale) return true
  const hasOwnLanguage = profile.deviceProfileGroup?.some((variant) => variant.locale === locale)
  return profile.isDefaultInGroup === true && !hasOwnLanguage
}

const holds = (profile: UserDeviceProfile | undefined, text: string): boolean =>
  profile !== undefined &&
  [
    getIndicatorName(profile.name, profile.isPublic),
    profile.description ?? '',
    ...(profile.configuration.associatedPrograms ?? []),
  ].some((field) => field.toLowerCase().includes(text))

export const filterProfiles = (
  profiles: readonly UserDeviceProfile[],
  { query, platform, locale, interest = '' }: ProfileFilter,
): UserDeviceProfile[] => {
  const text = query.trim().toLowerCase()
  const wanted = interest.trim().toLowerCase()
  const originOf = ({ originatedByProfileId: id }: UserDeviceProfile) =>
    id ? profiles.find((profile) => profile.id === id) : undefined
  return profiles.filter(
    (profile) =>
      isForPlatform(profile, platform.toLowerCase()) &&
      isBestTranslation(profile, locale) &&
      (holds(profile, text) || holds(originOf(profile), text)) &&
      (!wanted || profile.interests?.some((own) => own.toLowerCase() === wanted)),
  )
}
