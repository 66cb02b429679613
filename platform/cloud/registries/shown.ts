import type { ExtensionRegistration, OrganizationMembership } from '#shared/cloud'
import { type Account, localesOf } from '../accounts/index.ts'
import { offerIn } from './offers/texts.ts'
import { PUBLISHER, type Published, type State, type StoredEntry, type Use } from './records.ts'
import { type Kind, mayUsePublic } from './rights.ts'

/** Somebody who asks the registry, with what they may see. */
export interface Viewer {
  readonly account: Account
  readonly memberships: readonly OrganizationMembership[]
}

/** As whom somebody sees an entry. */
export type Role = 'publisher' | 'member' | 'anybody'

export const isPublisher = ({ account }: Viewer, { accountId }: StoredEntry): boolean =>
  account.id === accountId

/** Publishers see their entry as it is now, and members of its organization what was published for them. */
export const roleFor = (viewer: Viewer, entry: StoredEntry): Role | null => {
  if (isPublisher(viewer, entry)) return 'publisher'
  const isMember = viewer.memberships.some(({ organizationId }) => organizationId === entry.organizationId)
  if (entry.shared && isMember) return 'member'
  return entry.public ? 'anybody' : null
}

export const stateFor = (role: Role, entry: StoredEntry): State | Published | null | undefined =>
  ({ publisher: entry.draft, member: entry.shared, anybody: entry.public })[role]

/** What the answer about an entry is made of, beside the entry itself. */
interface ShownParts {
  readonly kind: Kind
  readonly viewer: Viewer
  /** What people do with it. */
  readonly uses: readonly Use[]
}

const averageOf = (ratings: readonly number[]): number | undefined =>
  ratings.length > 0 ? ratings.reduce((sum, rating) => sum + rating, 0) / ratings.length : undefined

/** An entry as somebody gets it. Whoever may not install it isn't told how its service is reached. */
export const shown = (
  entry: StoredEntry,
  role: Role,
  { kind, viewer, uses }: ShownParts,
): ExtensionRegistration | null => {
  const stored = stateFor(role, entry)
  if (!stored) return null
  const { defaultLocale } = localesOf(viewer.account)
  const state = entry.accountId === PUBLISHER ? offerIn(stored, defaultLocale) : stored
  const { version, package: archive, command, commandArgs, serverUrl, authConfigJson, ...details } = state
  const ratings = uses.flatMap(({ rating }) => rating ?? [])
  const canInstall = role !== 'anybody' || mayUsePublic(kind, viewer.memberships)
  return {
    ...details,
    ...(canInstall && { command, commandArgs, serverUrl, authConfigJson }),
    id: entry.id,
    version: version || null,
    ...(archive && { packageSizeBytes: archive.size }),
    isOfficial: entry.isOfficial,
    isFeatured: entry.isFeatured,
    isPublic: Boolean(entry.public),
    createdDate: entry.createdDate,
    // In the marketplace nobody learns which organization has it, too.
    ...(role !== 'anybody' && { organizationId: entry.organizationId }),
    ...(role === 'publisher' && {
      publicationStatus: entry.publicationStatus,
      lastReviewNotes: entry.lastReviewNotes,
    }),
    averageRating: averageOf(ratings),
    ratingCount: ratings.length,
    installCount: uses.filter(({ isInstalled }) => isInstalled).length,
    myRating: uses.find(({ accountId }) => accountId === viewer.account.id)?.rating,
  }
}
