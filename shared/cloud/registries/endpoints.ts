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
  isFeatured?: boolean
  /** Of a skill's package; connectors have none. */
  packageSizeBytes?: number | null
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

/** The longest texts that the registry takes. */
export const registryLimits = {
  displayName: 100,
  shortDescription: 200,
  description: 4000,
  iconUrl: 20_000,
  category: 40,
  categories: 10,
  /** What author and reviewer write to each other. */
  notes: 2000,
} as const

/** What its publisher says of a skill or a connector. A skill has the name that stands in its package. */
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

/** All members of this organization find the entry as it is now; later changes have to be published again. */
export interface PublishRequest {
  organizationId: string
}

/** Asks for everybody to find the entry as it is now. Until the answer it can't be changed, only withdrawn. */
export interface SubmitRequest {
  /** For the reviewer. */
  notes?: string
}

/** Tells that somebody uses an entry, on one of their devices or on all of them. */
export interface EnableRequest {
  isEnabled: boolean
  userDeviceId?: string
}

/** What tells one state of a skill's package from another. */
export interface SkillPackage {
  /** SHA-256 in lower-case hexadecimal digits. */
  checksum: string
  /** In bytes. */
  size: number
  /** The registry counts it up with every package that differs from the one before. */
  version: number
}

/** Where a skill's package can be had for some minutes, and how to know that it arrived unchanged. */
export interface SkillPackageDownload extends SkillPackage {
  url: string
}

/** The client that a connector's publisher registered for everybody; empty when there is none. */
export interface McpOAuthCredentials {
  clientId?: string
  clientSecret?: string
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
  publish: endpoint<PublishRequest, Entry>('POST', `${root}/:id/publish`),
  submitForReview: endpoint<SubmitRequest, Entry>('POST', `${root}/:id/submit`),
  /** Takes back what waits for its review; when nothing does, nobody else finds the entry any more. */
  withdraw: endpoint<Body, Entry>('POST', `${root}/:id/withdraw`),
  enable: endpoint<EnableRequest, unknown>('POST', `${root}/:id/enable`),
  getEnabled: listOf<{ userDeviceId?: string | undefined }>(`${root}/enabled`),
  rate: endpoint<{ rating: number }, unknown>('POST', `${root}/:id/ratings`),
})

export const skillEndpoints = registryEndpoints('/api/skill')
export const mcpServerEndpoints = registryEndpoints('/api/mcpServer')

/** Each skill has its files in a package. */
export const skillPackageEndpoints = {
  getDownload: endpoint<object, SkillPackageDownload>('GET', '/api/skill/:id/package'),
  upload: endpoint<File, SkillPackage>('POST', '/api/skill/:id/package'),
}

export const getOAuthCredentials = endpoint<object, McpOAuthCredentials>(
  'GET',
  '/api/mcpServer/:id/oauth-credentials',
)
