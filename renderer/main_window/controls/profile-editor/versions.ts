import { isEqual } from 'es-toolkit'
import type { ProfileConfiguration, UserDeviceProfile } from '#shared/devices'

const withoutStars = ({ modifiedDate: _date, ...profile }: UserDeviceProfile) => ({
  ...profile,
  configuration: {
    ...profile.configuration,
    macros: profile.configuration?.macros?.map(({ isFavorite: _star, ...macro }) => macro),
  },
})

/** Whether two records hold the same work. Stars don't count: they are set in the panel, never in the editor. */
export const isSameVersion = (
  one: UserDeviceProfile | undefined,
  other: UserDeviceProfile | undefined,
): boolean => one === other || (!!one && !!other && isEqual(withoutStars(one), withoutStars(other)))

/** The configuration with the stars of the newest record. */
export const withStarsOf = (
  newest: UserDeviceProfile | undefined,
  configuration: ProfileConfiguration,
): ProfileConfiguration => {
  const stars = new Map(newest?.configuration.macros.map(({ id, isFavorite }) => [id, isFavorite]))
  return {
    ...configuration,
    macros: configuration.macros.map((macro) =>
      stars.has(macro.id) ? { ...macro, isFavorite: stars.get(macro.id) } : macro,
    ),
  }
}
