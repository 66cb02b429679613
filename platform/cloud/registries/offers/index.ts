import { isEqual } from 'es-toolkit'
import { stableId } from '../../catalogue/index.ts'
import type { SkillPackages } from '../packages.ts'
import { type Details, PUBLISHER, type StoredEntry } from '../records.ts'
import type { Shelf } from '../shelf.ts'
import { offeredConnectors } from './connectors.ts'
import { offeredSkills } from './skills.ts'

interface Offer {
  readonly details: Details
  readonly isOfficial: boolean
  readonly isFeatured: boolean
  readonly package?: { readonly checksum: string; readonly size: number }
}

/** Brings the entries of a shelf up to date. One that differs from before gets the next version. */
const putOffers = async ({ kind, entries }: Shelf, offers: readonly Offer[], now: string): Promise<void> => {
  const entryOf = (offer: Offer): StoredEntry => {
    const { details, package: archive, ...rank } = offer
    const id = stableId('offer', kind.name, details.name)
    const before = entries.get(id)
    const { version = 0, modifiedDate = now, publishedDate = now, ...old } = before?.public ?? {}
    const offered = { ...details, ...(archive && { package: archive }) }
    const isSame = isEqual(old, offered)
    const draft = isSame
      ? { ...offered, version, modifiedDate }
      : { ...offered, version: version + 1, modifiedDate: now }
    return {
      id,
      accountId: PUBLISHER,
      ...rank,
      createdDate: before?.createdDate ?? now,
      draft,
      public: { ...draft, publishedDate: isSame ? publishedDate : now },
      publicationStatus: 'Published',
    }
  }
  const offered = offers.map(entryOf)
  if (
    isEqual(
      entries.filter(({ accountId }) => accountId === PUBLISHER),
      offered,
    )
  )
    return
  await entries.change((all) => {
    for (const [id, { accountId }] of all) if (accountId === PUBLISHER) all.delete(id)
    for (const entry of offered) all.set(entry.id, entry)
  })
}

interface OffersParts {
  readonly skills: Shelf
  readonly connectors: Shelf
  readonly packages: SkillPackages
  readonly clock: () => number
  /** Where this cloud is reached. */
  readonly origin: string
}

/** Fills the marketplace with what everybody finds there from the start. */
export const offerFromStart = async ({
  skills,
  connectors,
  packages,
  clock,
  origin,
}: OffersParts): Promise<void> => {
  const now = new Date(clock()).toISOString()
  const offers = await Promise.all(
    offeredSkills().map(async ({ archive, ...offer }) => {
      const kept = await packages.keep(archive)
      if (typeof kept === 'string')
        throw new Error(`The skill ${offer.details.name} can't be offered: ${kept}`)
      const { name, ...files } = kept
      return { ...offer, details: { ...offer.details, name }, package: files }
    }),
  )
  await putOffers(skills, offers, now)
  await putOffers(connectors, offeredConnectors(origin), now)
}
