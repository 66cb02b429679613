import { z } from 'zod'
import type { RegistryAuth, RegistryTransport } from '#shared/cloud'

/** What a publisher says of a skill or a connector, as it comes in; `details.ts` holds it to the rules. */
export const detailsSchema = z.object({
  name: z.string(),
  displayName: z.string(),
  shortDescription: z.string(),
  description: z.string(),
  iconUrl: z.string().nullish(),
  darkModeIconUrl: z.string().nullish(),
  categories: z.array(z.string()).default([]),
  transportType: z.enum(['Http', 'Sse', 'Stdio'] satisfies RegistryTransport[]).nullish(),
  command: z.string().nullish(),
  commandArgs: z.array(z.string()).nullish(),
  serverUrl: z.string().nullish(),
  authType: z.enum(['None', 'ApiKey', 'OAuth', 'Custom'] satisfies RegistryAuth[]).nullish(),
  authConfigJson: z.string().nullish(),
})

export type Details = z.infer<typeof detailsSchema>

/** An entry as it was at some moment. */
const stateSchema = detailsSchema.extend({
  /** 0 for a skill without a package. */
  version: z.number(),
  package: z.object({ checksum: z.string(), size: z.number() }).optional(),
  modifiedDate: z.string(),
})

export type State = z.infer<typeof stateSchema>

const publishedSchema = stateSchema.extend({ publishedDate: z.string() })

export type Published = z.infer<typeof publishedSchema>

/** The publisher of what comes with the cloud. Accounts have other ids. */
export const PUBLISHER = 'norvanta'

export const entrySchema = z.object({
  id: z.string().min(1),
  /** Its publisher; nobody can sign in as those whose entries come with the cloud. */
  accountId: z.string(),
  isOfficial: z.boolean(),
  isFeatured: z.boolean(),
  createdDate: z.string(),
  /** Its publisher changes this one, and nobody else sees it. */
  draft: stateSchema,
  organizationId: z.string().nullish(),
  /** What the members of the organization find. */
  shared: publishedSchema.nullish(),
  /** What everybody finds. */
  public: publishedSchema.nullish(),
  publicationStatus: z.enum(['NotSubmitted', 'PendingReview', 'Published', 'Rejected', 'Removed']),
  lastReviewNotes: z.string().nullish(),
  /** What the publisher wrote to the reviewer. */
  submissionNotes: z.string().nullish(),
})

export type StoredEntry = z.infer<typeof entrySchema>

/** What one person does with one entry. */
export const useSchema = z.object({
  id: z.string().min(1),
  entryId: z.string(),
  accountId: z.string(),
  rating: z.number().optional(),
  isInstalled: z.boolean().default(false),
  /** The devices on which it is switched on; the empty name stands for all of them. */
  enabledOn: z.array(z.string()).default([]),
})

export type Use = z.infer<typeof useSchema>
