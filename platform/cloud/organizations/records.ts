import { z } from 'zod'
import { type MemberRight, memberRights, type Organization } from '#shared/cloud'

const rights = Object.fromEntries(memberRights.map((right) => [right, z.boolean()])) as Record<
  MemberRight,
  z.ZodBoolean
>

export const roleSchema = z.object(rights)
export const inviteRequestSchema = z.object({ ...rights, email: z.string() })

export const organizationSchema = z.looseObject({
  id: z.string().min(1),
  name: z.string().trim().min(1).max(200),
  description: z.string().max(2000).nullish(),
  maxMembers: z.number(),
  customResourcesMarkdown: z.string().max(100_000).nullish(),
}) satisfies z.ZodType<Organization>

export const memberSchema = z.object({
  ...rights,
  id: z.string().min(1),
  organizationId: z.string(),
  accountId: z.string(),
})

export const inviteSchema = z.object({
  ...inviteRequestSchema.shape,
  id: z.string().min(1),
  organizationId: z.string(),
  expirationDate: z.string(),
  /** Goes to the invited address alone. */
  code: z.string(),
})

export type StoredMember = z.infer<typeof memberSchema>
export type StoredInvite = z.infer<typeof inviteSchema>
