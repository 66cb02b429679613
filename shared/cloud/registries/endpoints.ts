import { type Endpoint, endpoint } from '../rest/index.ts'

/** A published skill or MCP server. */
export interface ExtensionRegistration {
  id: string
  name: string
  displayName: string
  shortDescription: string
  description: string
  iconUrl?: string | null
  darkModeIconUrl?: string | null
  /** Published by Norvanta itself. */
  isOfficial: boolean
  /** Everybody finds it in the marketplace. */
  isPublic: boolean
  organizationId?: string | null
  publicationStatus?: 'NotSubmitted' | 'PendingReview' | 'Published' | 'Rejected' | 'Removed' | null
  lastReviewNotes?: string | null
  version?: number | string | null
  averageRating?: number | null
  ratingCount?: number | null
  installCount?: number | null
  commentCount?: number | null
  /** The user's own stars. */
  myRating?: number | null
  publishedDate?: string | null
  modifiedDate?: string | null
  createdDate?: string | null
}

export interface RegistryFilter {
  searchPhrase?: string | null
  category?: string | null
}

interface ChangesQuery {
  modifiedSince?: string | undefined
  sortBy?: string | undefined
}

type Entry = ExtensionRegistration
/** A record whose fields only its sender and the registry know. */
type Body = object

const listOf = <Query extends object>(path: string): Endpoint<Query, Entry[]> => ({
  ...endpoint('GET', path),
  query: 'form',
})

/** The calls that both registries have, each below its own path. */
export const registryEndpoints = (root: string) => ({
  getOfficial: listOf<ChangesQuery>(`${root}/official`),
  getFeatured: listOf<ChangesQuery>(`${root}/featured`),
  getPublic: listOf<RegistryFilter & ChangesQuery & { skip: number; take: number }>(`${root}/public`),
  getOfOrganization: listOf<ChangesQuery>(`${root}/organization/:organizationId`),
  getMine: listOf<object>(`${root}/mine`),
  getById: endpoint<object, Entry>('GET', `${root}/:id`),
  create: endpoint<Body, Entry>('POST', root),
  update: endpoint<Body, Entry>('PUT', `${root}/:id`),
  publish: endpoint<Body, Entry>('POST', `${root}/:id/publish`),
  submitForReview: endpoint<Body, Entry>('POST', `${root}/:id/submit`),
  withdraw: endpoint<Body, Entry>('POST', `${root}/:id/withdraw`),
  enable: endpoint<Body, unknown>('POST', `${root}/:id/enable`),
  getEnabled: listOf<{ userDeviceId?: string | undefined }>(`${root}/enabled`),
  rate: endpoint<{ rating: number }, unknown>('POST', `${root}/:id/ratings`),
})
