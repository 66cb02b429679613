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
  categories?: string[] | null
  /** Of a skill's package, in bytes. */
  packageSize?: number | null
  publishedDate?: string | null
  modifiedDate?: string | null
  createdDate?: string | null

  /** How a connector's service is reached; skills have none of these. Nothing secret stands in them. */
  transportType?: RegistryTransport | null
  command?: string | null
  commandArgs?: string[] | null
  serverUrl?: string | null
  authType?: RegistryAuth | null
  /** Whatever else belongs to the kind of sign-in, as JSON. */
  authConfigJson?: string | null
}

export type RegistryTransport = 'Http' | 'Sse' | 'Stdio'
export type RegistryAuth = 'None' | 'ApiKey' | 'OAuth' | 'Custom'

/** What its publisher says of a skill or a connector. */
export interface SkillRegistryRequest {
  name: string
  displayName: string
  description: string
  shortDescription: string
  iconUrl?: string
  darkModeIconUrl?: string
  categories: string[]
  /** The registry counts them: whoever publishes something new may leave it out. */
  version?: string
  /** Only when something new is created for an organization. */
  organizationId?: string
}

export interface McpRegistryServerRequest extends SkillRegistryRequest {
  serverUrl?: string
  transportType: RegistryTransport
  command?: string
  commandArgs?: string[]
  authType: RegistryAuth
  authConfigJson?: string
}

/** Makes an entry visible to all members of an organization. */
export interface PublishRequest {
  organizationId: string
}

/** Where a skill's package can be had for some minutes, and how to know that it arrived unchanged. */
export interface SkillPackageDownload {
  url: string
  /** SHA-256 in lower-case hexadecimal digits. */
  checksum: string
  /** In bytes. */
  size: number
  version: number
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
