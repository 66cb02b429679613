import { z } from 'zod'
import { getOAuthCredentials, registryEndpoints, registryLimits, skillPackageEndpoints } from '#shared/cloud'
import { contentOf, Refusal, type Request } from '../http/index.ts'
import type { UserApi } from '../session/index.ts'
import { listQuerySchema } from './lists.ts'
import { detailsSchema } from './records.ts'
import type { Registry } from './registry.ts'

const nothing = z.object({})
const pageSchema = listQuerySchema.required({ skip: true, take: true })
const newEntrySchema = detailsSchema.extend({ organizationId: z.string().optional() })

const addCallsOf = (api: UserApi, registry: Registry): void => {
  const rows = registryEndpoints(registry.kind.root)
  api.answer(rows.getOfficial, listQuerySchema, (query, { accountId }) => registry.official(accountId, query))
  api.answer(rows.getFeatured, listQuerySchema, (query, { accountId }) => registry.featured(accountId, query))
  api.answer(rows.getPublic, pageSchema, (query, { accountId }) => registry.public(accountId, query))
  api.answer(rows.getOfOrganization, listQuerySchema, (query, { accountId }, { organizationId = '' }) =>
    registry.ofOrganization(accountId, organizationId, query),
  )
  api.answer(rows.getMine, nothing, (_, { accountId }) => registry.mine(accountId))
  const deviceSchema = z.object({ userDeviceId: z.string().optional() })
  api.answer(rows.getEnabled, deviceSchema, ({ userDeviceId }, { accountId }) =>
    registry.enabled(accountId, userDeviceId),
  )
  api.answer(rows.getById, nothing, (_, { accountId }, { id = '' }) => registry.get(accountId, id))
  api.take(rows.create, (request, { accountId }) => {
    const { organizationId, ...details } = contentOf(request, newEntrySchema)
    return registry.create(accountId, details, organizationId)
  })
  api.take(rows.update, (request, { accountId }, { id = '' }) =>
    registry.update(accountId, id, contentOf(request, detailsSchema)),
  )
  api.answer(
    rows.publish,
    z.object({ organizationId: z.string() }),
    ({ organizationId }, { accountId }, { id = '' }) => registry.publish(accountId, id, organizationId),
  )
  api.answer(
    rows.submitForReview,
    z.object({ notes: z.string().max(registryLimits.notes).optional() }),
    ({ notes }, { accountId }, { id = '' }) => registry.submit(accountId, id, notes),
  )
  api.answer(rows.withdraw, nothing, (_, { accountId }, { id = '' }) => registry.withdraw(accountId, id))
  api.answer(
    rows.enable,
    z.object({ isEnabled: z.boolean(), userDeviceId: z.string().max(100).optional() }),
    async (request, { accountId }, { id = '' }) => {
      await registry.enable(accountId, id, request)
      return {}
    },
  )
  api.answer(
    rows.rate,
    z.object({ rating: z.number().int().min(1).max(5) }),
    async ({ rating }, { accountId }, { id = '' }) => {
      await registry.rate(accountId, id, rating)
      return {}
    },
  )
}

interface Registries {
  readonly skills: Registry
  readonly connectors: Registry
}

export const addRegistryRoutes = (api: UserApi, { skills, connectors }: Registries): void => {
  addCallsOf(api, skills)
  addCallsOf(api, connectors)
  api.answer(skillPackageEndpoints.getDownload, nothing, (_, { accountId }, { id = '' }) =>
    skills.download(accountId, id),
  )
  api.take(skillPackageEndpoints.upload, async (request, { accountId }, { id = '' }) =>
    skills.uploadPackage(accountId, id, await fileIn(request)),
  )
  api.answer(getOAuthCredentials, nothing, (_, { accountId }, { id = '' }) =>
    connectors.oauthCredentials(accountId, id),
  )
}

/** The file of a form. */
const fileIn = async ({ body, headers }: Request): Promise<Buffer> => {
  const type = { 'Content-Type': headers['content-type'] ?? '' }
  const form = await new Response(new Uint8Array(body), { headers: type }).formData().catch(() => null)
  const file = form?.get('file')
  if (!(file instanceof File)) throw new Refusal('The request is incomplete.')
  return Buffer.from(await file.arrayBuffer())
}
