import { z } from 'zod'
import { profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { locales } from '#shared/localization'
import { generatedProfile, type PublicProfiles } from '../catalogue/index.ts'
import { Refusal } from '../http/index.ts'
import type { Presence } from '../presence/index.ts'
import type { User, UserApi } from '../session/index.ts'
import { type Profiles, profileModel } from './profiles.ts'
import type { Shares } from './shares.ts'

interface ProfileRoutesParts {
  readonly profiles: Profiles
  readonly shares: Shares
  readonly catalogue: PublicProfiles
  readonly presence: Presence
}

const nothing = z.object({})
const platform = z.enum(['generic', 'Windows', 'MacOS'])
const shareRequest = z.object({
  expirationDate: z.iso.datetime({ offset: true }).optional(),
  isSingleUse: z.boolean(),
  isPublic: z.boolean(),
})
const generation = z.object({
  appName: z.string().trim().min(1).max(200),
  description: z.string().max(10_000).optional(),
  inputKinds: z.array(z.enum(['hotkey', 'tilt', 'head', 'expression', 'voice', 'spoken'])).min(1),
  isDefaultBindingsIncluded: z.boolean(),
  defaultLocale: z.enum(locales.voice),
  platform,
})
const newProfile = profileModel.and(z.object({ id: z.string().min(1).max(100).optional() }))
const publicQuery = z.object({
  locale: z.enum(locales.voice).optional(),
  skip: z.coerce.number().int().min(0),
  take: z.coerce.number().int().min(1).max(100).optional(),
  isHidden: z.stringbool(),
  modifiedDate: z.string().optional(),
  platform,
  searchText: z.string().optional(),
})

export const addProfileRoutes = (api: UserApi, parts: ProfileRoutesParts): void => {
  const { profiles, shares, catalogue, presence } = parts
  const tell = (user: User, name: 'ProfileCreated' | 'ProfileUpdated', profile: UserDeviceProfile) => {
    for (const accountId of profiles.readersOf(profile)) presence.tell({ ...user, accountId }, name, profile)
  }

  api.answer(profileEndpoints.getDeviceProfiles, nothing, (_, { accountId }) => profiles.of(accountId))

  api.answer(profileEndpoints.createProfile, newProfile, async (model, user) => {
    const profile = await profiles.create(user.accountId, model, model.id)
    tell(user, 'ProfileCreated', profile)
    return profile
  })

  api.answer(profileEndpoints.updateProfile, profileModel, async (model, user, { profileId = '' }) => {
    const profile = found(await profiles.update(user.accountId, profileId, model))
    tell(user, 'ProfileUpdated', profile)
    return profile
  })

  api.answer(profileEndpoints.deleteProfile, nothing, async (_, user, { profileId = '' }) => {
    for (const accountId of found(await profiles.delete(user.accountId, profileId)))
      presence.tell({ ...user, accountId }, 'ProfileDeleted', profileId)
    return {}
  })

  api.answer(profileEndpoints.generateUserDeviceProfile, generation, async (request, user) => {
    const profile = await profiles.create(user.accountId, generatedProfile(request))
    tell(user, 'ProfileCreated', profile)
    return profile
  })

  api.answer(
    profileEndpoints.shareProfile,
    shareRequest,
    async (request, { accountId }, { profileId = '' }) => {
      found(profiles.get(accountId, profileId))
      return shares.create(accountId, profileId, request)
    },
  )

  api.answer(profileEndpoints.getProfileShares, nothing, (_, { accountId }, { profileId = '' }) => {
    found(profiles.get(accountId, profileId))
    return shares.of(accountId, profileId)
  })

  api.answer(profileEndpoints.disableProfileShare, nothing, async (_, { accountId }, { shareId = '' }) => {
    if (!(await shares.disable(accountId, shareId))) throw new Refusal('This link does not exist.', 404)
    return {}
  })

  api.answer(profileEndpoints.openSharedProfile, nothing, async (_, { accountId }, { shareCode = '' }) => {
    const share = await shares.open(accountId, shareCode)
    const profile = share && profiles.get(share.accountId, share.profileId)
    if (!profile) throw new Refusal('This link no longer leads to app controls.', 404)
    const { id: _id, organizationId: _organization, ...shared } = profile
    return shared
  })

  api.answer(profileEndpoints.getPublicProfiles, publicQuery, (query) => catalogue.find(query))

  api.answer(profileEndpoints.getPublicProfileById, nothing, (_, _user, { profileId = '' }) =>
    found(catalogue.get(profileId)),
  )
}

const found = <Item>(item: Item | null | undefined | false): Item => {
  if (!item) throw new Refusal('These app controls do not exist.', 404)
  return item
}
