import { z } from 'zod'
import type { MemberRight } from '#shared/cloud'
import type { ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { createUUID } from '#shared/lib'
import { Refusal } from '../http/index.ts'
import type { Organizations } from '../organizations/index.ts'
import { type Collection, laterDate, type Store } from '../store/index.ts'

const input = z.looseObject({ commands: z.array(z.string()) })
const configuration = z.looseObject({
  macros: z.array(input.extend({ events: z.array(z.looseObject({ eventType: z.string() })) })),
  commandKeyMappings: z.array(input.extend({ key: z.string() })).nullish(),
  audioEvents: z.array(input.extend({ outputSpeech: z.string() })).nullish(),
})

/** Profiles are kept whole: only what everybody relies on is looked at. */
export const profileModel = z.looseObject({
  name: z.string().trim().min(1),
  configuration,
}) as unknown as z.ZodType<ProfileUpdateModel>

const profileSchema = z.object({
  id: z.string(),
  accountId: z.string(),
  profile: z.looseObject({
    name: z.string(),
    configuration,
    modifiedDate: z.string(),
    organizationId: z.string().nullish(),
    /** Variants of one profile for several languages share it. */
    deviceProfileGroupId: z.string().nullish(),
  }),
})

type StoredProfile = z.infer<typeof profileSchema>
type Listener = (accountId: string, profileId: string) => Promise<void>

const EDITING = ['canEditOrganizationProfiles'] as const
const SEEING = ['canAccessOrganizationProfiles', ...EDITING] as const

/** The profiles that people made, for themselves or for their organization. */
export class Profiles {
  readonly #records: Collection<StoredProfile>
  readonly #organizations: Pick<Organizations, 'accountsIn'>
  readonly #clock: () => number
  readonly #listeners: Listener[] = []

  private constructor(
    records: Collection<StoredProfile>,
    organizations: Pick<Organizations, 'accountsIn'>,
    clock: () => number,
  ) {
    this.#records = records
    this.#organizations = organizations
    this.#clock = clock
  }

  static async open(
    store: Store,
    organizations: Pick<Organizations, 'accountsIn'>,
    clock: () => number,
  ): Promise<Profiles> {
    return new Profiles(await store.collection('profiles', profileSchema), organizations, clock)
  }

  /** Everybody who sees the profile. */
  readersOf({ id }: UserDeviceProfile): readonly string[] {
    const record = this.#records.get(id ?? '')
    return record ? this.#accountsWith(SEEING, record) : []
  }

  /** Called after a profile was changed or deleted, for what holds a copy of it. */
  onChange(listener: Listener): void {
    this.#listeners.push(listener)
  }

  of(accountId: string): UserDeviceProfile[] {
    return this.#records
      .filter((record) => this.#accountsWith(SEEING, record).includes(accountId))
      .map((record) => this.#shown(record))
  }

  get(accountId: string, id: string | null | undefined): UserDeviceProfile | null {
    const record = id ? this.#records.get(id) : undefined
    return record && this.#accountsWith(SEEING, record).includes(accountId) ? this.#shown(record) : null
  }

  /** Whoever asks again with an id of theirs has one profile, as they described it last. */
  async create(accountId: string, model: ProfileUpdateModel, id = createUUID()): Promise<UserDeviceProfile> {
    const now = laterDate(undefined, this.#clock())
    const record: StoredProfile = {
      id,
      accountId,
      profile: { ...withoutId(model), isPublic: false, createdDate: now, modifiedDate: now },
    }
    const isMade = await this.#records.change((records) => {
      if (!this.#accountsWith(EDITING, record).includes(accountId)) throw notAllowed()
      if (records.has(id)) return false
      records.set(id, record)
      return true
    })
    if (isMade) return this.#shown(record)
    const updated = await this.update(accountId, id, model)
    if (!updated) throw notAllowed()
    return updated
  }

  async update(accountId: string, id: string, model: ProfileUpdateModel): Promise<UserDeviceProfile | null> {
    const updated = await this.#records.change((records) => {
      const record = this.#editable(records.get(id), accountId)
      if (!record) return null
      const modifiedDate = laterDate(record.profile.modifiedDate, this.#clock())
      // It stays with whom it was made for.
      const { organizationId } = record.profile
      const profile = {
        ...record.profile,
        ...withoutId(model),
        organizationId,
        isPublic: false,
        modifiedDate,
      }
      const next = { ...record, profile }
      records.set(id, next)
      return next
    })
    if (!updated) return null
    await this.#changed(updated)
    return this.#shown(updated)
  }

  /** Returns everybody who saw the profile; null when there is none. */
  async delete(accountId: string, id: string): Promise<readonly string[] | null> {
    const deleted = await this.#records.change((records) => {
      const record = this.#editable(records.get(id), accountId)
      records.delete(record?.id ?? '')
      return record
    })
    if (!deleted) return null
    await this.#changed(deleted)
    return this.#accountsWith(SEEING, deleted)
  }

  /** What somebody made for their organization stays there. */
  async forget(accountId: string): Promise<void> {
    await this.#records.change((records) => {
      for (const record of records.values())
        if (record.accountId === accountId && !record.profile.organizationId) records.delete(record.id)
    })
  }

  #accountsWith(rights: readonly MemberRight[], { accountId, profile }: StoredProfile): readonly string[] {
    const { organizationId } = profile
    return organizationId ? this.#organizations.accountsIn(organizationId, rights) : [accountId]
  }

  #editable(record: StoredProfile | undefined, accountId: string): StoredProfile | null {
    if (!record || !this.#accountsWith(SEEING, record).includes(accountId)) return null
    if (!this.#accountsWith(EDITING, record).includes(accountId)) throw notAllowed()
    return record
  }

  /** With the languages in which an organization has it. */
  #shown({ id, profile }: StoredProfile): UserDeviceProfile {
    const { deviceProfileGroupId: group, organizationId } = profile
    // Anybody could give a profile of their own the id of somebody else's group.
    if (!group || !organizationId) return { ...profile, id } as unknown as UserDeviceProfile
    const variants = this.#records.filter(
      ({ profile: other }) => other.deviceProfileGroupId === group && other.organizationId === organizationId,
    )
    return {
      ...profile,
      id,
      deviceProfileGroup: variants.map((other) => ({
        profileId: other.id,
        locale: other.profile.defaultLocale,
      })),
    } as unknown as UserDeviceProfile
  }

  async #changed(record: StoredProfile): Promise<void> {
    for (const accountId of this.#accountsWith(SEEING, record))
      for (const listener of this.#listeners) await listener(accountId, record.id)
  }
}

const notAllowed = () => new Refusal('Your role in this organization does not allow that.')

const withoutId = (model: ProfileUpdateModel) => {
  const { id: _, ...rest } = model as ProfileUpdateModel & { id?: string }
  return rest as unknown as Pick<StoredProfile['profile'], 'name' | 'configuration'>
}
