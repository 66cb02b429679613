import { z } from 'zod'
import type { ProfileUpdateModel, UserDeviceProfile } from '#shared/devices'
import { createUUID } from '#shared/lib'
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
  profile: z.looseObject({ name: z.string(), configuration, modifiedDate: z.string() }),
})

type StoredProfile = z.infer<typeof profileSchema>
type Listener = (accountId: string, profileId: string) => Promise<void>

/** The profiles that people made for themselves. */
export class Profiles {
  readonly #records: Collection<StoredProfile>
  readonly #clock: () => number
  readonly #listeners: Listener[] = []

  private constructor(records: Collection<StoredProfile>, clock: () => number) {
    this.#records = records
    this.#clock = clock
  }

  static async open(store: Store, clock: () => number): Promise<Profiles> {
    return new Profiles(await store.collection('profiles', profileSchema), clock)
  }

  /** Called after a profile was changed or deleted, for what holds a copy of it. */
  onChange(listener: Listener): void {
    this.#listeners.push(listener)
  }

  of(accountId: string): UserDeviceProfile[] {
    return this.#records.filter((record) => record.accountId === accountId).map(profileOf)
  }

  get(accountId: string, id: string | null | undefined): UserDeviceProfile | null {
    const record = id ? this.#records.get(id) : undefined
    return record?.accountId === accountId ? profileOf(record) : null
  }

  async create(accountId: string, model: ProfileUpdateModel, id = createUUID()): Promise<UserDeviceProfile> {
    const now = laterDate(undefined, this.#clock())
    const record: StoredProfile = {
      id,
      accountId,
      profile: { ...withoutId(model), isPublic: false, createdDate: now, modifiedDate: now },
    }
    await this.#records.change((records) => records.set(record.id, record))
    return profileOf(record)
  }

  async update(accountId: string, id: string, model: ProfileUpdateModel): Promise<UserDeviceProfile | null> {
    const updated = await this.#records.change((records) => {
      const record = records.get(id)
      if (record?.accountId !== accountId) return null
      const modifiedDate = laterDate(record.profile.modifiedDate, this.#clock())
      const next = {
        ...record,
        profile: { ...record.profile, ...withoutId(model), isPublic: false, modifiedDate },
      }
      records.set(id, next)
      return next
    })
    if (!updated) return null
    await this.#changed(accountId, id)
    return profileOf(updated)
  }

  async delete(accountId: string, id: string): Promise<boolean> {
    const isDeleted = await this.#records.change(
      (records) => records.get(id)?.accountId === accountId && records.delete(id),
    )
    if (isDeleted) await this.#changed(accountId, id)
    return isDeleted
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((records) => {
      for (const record of records.values()) if (record.accountId === accountId) records.delete(record.id)
    })
  }

  async #changed(accountId: string, id: string): Promise<void> {
    for (const listener of this.#listeners) await listener(accountId, id)
  }
}

const withoutId = (model: ProfileUpdateModel) => {
  const { id: _, ...rest } = model as ProfileUpdateModel & { id?: string }
  return rest as unknown as Pick<StoredProfile['profile'], 'name' | 'configuration'>
}

const profileOf = ({ id, profile }: StoredProfile): UserDeviceProfile =>
  ({ ...profile, id }) as unknown as UserDeviceProfile
