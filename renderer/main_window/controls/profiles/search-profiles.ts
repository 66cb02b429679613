import Fuse from 'fuse.js'
import type { UserDeviceProfile } from '#shared/devices'

/** The best match first. */
export const searchProfiles = (profiles: readonly UserDeviceProfile[], text: string): UserDeviceProfile[] =>
  new Fuse(profiles, {
    keys: [
      { name: 'name', weight: 3 },
      { name: 'description', weight: 1 },
      { name: 'configuration.associatedPrograms', weight: 2 },
    ],
    threshold: 0.4,
    ignoreLocation: true,
  })
    .search(text.trim())
    .map(({ item }) => item)
