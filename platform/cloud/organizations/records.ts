import { z } from 'zod'
import {
  type ExtensionPolicy,
  type ExtensionRight,
  extensionPolicies,
  extensionRights,
  MAX_ORGANIZATION_NAME_LENGTH,
  type MemberRight,
  memberRights,
  type Organization,
} from '#shared/cloud'

const rights = Object.fromEntries(memberRights.map((right) => [right, z.boolean()])) as Record<
  MemberRight,
  z.ZodBoolean
>

export const roleSchema = z.object(rights)
export const inviteRequestSchema = z.object({ ...rights, email: z.string() })

const flags = <Name extends string>(names: readonly Name[]) =>
  Object.fromEntries(names.map((name) => [name, z.boolean().optional()])) as Record<
    Name,
    z.ZodOptional<z.ZodBoolean>
  >

export const MAX_PROGRAM_NAME_LENGTH = 200
export const MAX_REASON_LENGTH = 1000

/** What members may do with skills and connectors, and the programs and sites that the assistant keeps away from. */
export const rulesSchema = z.object({
  ...flags<ExtensionPolicy>(extensionPolicies),
  automationRules: z
    .array(
      z.object({
        id: z.string(),
        ruleType: z.string(),
        appOrDomainName: z.string().max(MAX_PROGRAM_NAME_LENGTH).nullish(),
        rulePrompt: z.string().max(MAX_REASON_LENGTH).nullish(),
      }),
    )
    .max(200)
    .nullish(),
})

export const organizationSchema = z.looseObject({
  id: z.string().min(1),
  name: z.string().trim().min(1).max(MAX_ORGANIZATION_NAME_LENGTH),
  description: z.string().max(2000).nullish(),
  maxMembers: z.number(),
  customResourcesMarkdown: z.string().max(100_000).nullish(),
}) satisfies z.ZodType<Organization>

export const memberSchema = z.object({
  ...rights,
  ...flags<ExtensionRight>(extensionRights),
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
  /** The account that has written it; older ones lack it. */
  senderId: z.string().optional(),
})

export type OrganizationRules = z.infer<typeof rulesSchema>
export type StoredMember = z.infer<typeof memberSchema>
export type StoredInvite = z.infer<typeof inviteSchema>
