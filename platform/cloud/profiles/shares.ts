import { randomBytes } from 'node:crypto'
import { z } from 'zod'
import type { ProfileShareRequest } from '#shared/cloud'
import type { ProfileShare } from '#shared/devices'
import { createUUID } from '#shared/lib'
import type { Collection, Store } from '../store/index.ts'

const shareSchema = z.object({
  id: z.string(),
  accountId: z.string(),
  profileId: z.string(),
  accessCode: z.string(),
  createdDate: z.string(),
  isDisabled: z.boolean(),
  isSingleUse: z.boolean(),
  expirationDate: z.string().optional(),
  /** The account that a link for a single use belongs to since it was opened. */
  openedBy: z.string().optional(),
})

type StoredShare = z.infer<typeof shareSchema>

/** Links with which somebody can copy a profile. */
export class Shares {
  readonly #records: Collection<StoredShare>
  readonly #clock: () => number

  private constructor(records: Collection<StoredShare>, clock: () => number) {
    this.#records = records
    this.#clock = clock
  }

  static async open(store: Store, clock: () => number): Promise<Shares> {
    return new Shares(await store.collection('profile-shares', shareSchema), clock)
  }

  of(accountId: string, profileId: string): ProfileShare[] {
    return this.#records
      .filter((share) => share.accountId === accountId && share.profileId === profileId)
      .map(shareOf)
  }

  async create(accountId: string, profileId: string, request: ProfileShareRequest): Promise<ProfileShare> {
    const share: StoredShare = {
      id: createUUID(),
      accountId,
      profileId,
      accessCode: randomBytes(12).toString('base64url'),
      createdDate: new Date(this.#clock()).toISOString(),
      isDisabled: false,
      isSingleUse: request.isSingleUse,
      expirationDate: request.expirationDate,
    }
    await this.#records.change((shares) => shares.set(share.id, share))
    return shareOf(share)
  }

  /** What a link leads to, as long as it is valid for this account. */
  async open(
    accountId: string,
    accessCode: string,
  ): Promise<Pick<StoredShare, 'accountId' | 'profileId'> | null> {
    return this.#records.change((shares) => {
      const share = [...shares.values()].find((other) => other.accessCode === accessCode)
      if (!share || share.isDisabled) return null
      if (share.expirationDate && Date.parse(share.expirationDate) <= this.#clock()) return null
      // Whoever shares their controls may look at the link without using it up.
      if (!share.isSingleUse || share.accountId === accountId) return share
      if (share.openedBy && share.openedBy !== accountId) return null
      shares.set(share.id, { ...share, openedBy: accountId })
      return share
    })
  }

  async disable(accountId: string, id: string): Promise<boolean> {
    return this.#records.change((shares) => {
      const share = shares.get(id)
      if (share?.accountId !== accountId) return false
      shares.set(id, { ...share, isDisabled: true })
      return true
    })
  }

  async forget(accountId: string): Promise<void> {
    await this.#records.change((shares) => {
      for (const share of shares.values()) if (share.accountId === accountId) shares.delete(share.id)
    })
  }
}

const shareOf = ({ id, accessCode, createdDate, isDisabled }: StoredShare): ProfileShare => ({
  id,
  accessCode,
  createdDate,
  isDisabled,
})
