import { create } from 'zustand'
import { useMcpStore } from '#renderer/extensions/stores'
import { cloud } from '#renderer/session'
import type { ExtensionRegistration, McpRegistryServerRequest } from '#shared/cloud'
import type { McpServer } from '#shared/extensions'
import { ToldError } from '#shared/lib'
import { i18n } from '#shared/localization'
import { dataOf } from './answers.ts'
import { findCredential } from './find-credential.ts'
import { localToUpdateRequest, registrationToCreateInput } from './mcp-mapping.ts'
import { type Outcome, registryOperations } from './operations.ts'
import { publishEntry, type RegistryWrites, type ShareMetadata } from './publishing.ts'
import {
  noLists,
  type RegistryLists,
  type RegistryLoads,
  registryLoads,
  reloadShared,
} from './registry-lists.ts'

interface McpRemoteState extends RegistryLists, RegistryLoads {
  /** What the last search of the marketplace found. */
  readonly publicServers: readonly ExtensionRegistration[]

  installServer(entry: ExtensionRegistration): Promise<Outcome>
  /** Takes over the newest version of a connector that came from the registry. */
  syncServer(server: McpServer): Promise<Outcome>
  publishServer(server: McpServer, metadata: ShareMetadata): Promise<Outcome>
  withdrawServer(server: McpServer): Promise<Outcome>
}

const registry: RegistryWrites<McpRegistryServerRequest> = {
  mine: () => cloud().mcpServers.getMyMcpServers(),
  create: (request) => cloud().mcpServers.createMcpServer(request),
  update: (id, request) => cloud().mcpServers.updateMcpServer(id, request),
  publish: (id, to) => cloud().mcpServers.publishMcpServer(id, to),
  submit: (id, request) => cloud().mcpServers.submitMcpServerForReview(id, request),
}

const install = async (entry: ExtensionRegistration): Promise<void> => {
  const { importRegistration, setOauthClientCredentials, load } = useMcpStore.getState()
  const { id, displayName, version, organizationId, isOfficial } = entry
  // Its publisher may have registered a client for everybody who signs in.
  const client = await dataOf(cloud().mcpServers.getMcpOAuthCredentials(id))
  const input = registrationToCreateInput(entry)
  const server = await importRegistration(
    client.clientId ? { ...input, oauthClientId: client.clientId } : input,
    {
      displayName,
      remoteId: id,
      ...(version && { remoteVersion: version }),
      ...(organizationId && { organizationId }),
      isOfficial,
    },
  )
  // Whoever has registered a client of their own keeps it.
  if (client.clientId && server.oauthClientId === client.clientId)
    await setOauthClientCredentials(server.id, client)
  await load()
}

const publish = async (server: McpServer, metadata: ShareMetadata): Promise<void> => {
  const place = findCredential(server)
  if (place) throw new ToldError(i18n.t('common:extensions.publish.secretInConnection', { place }))
  const { setRemoteMeta } = useMcpStore.getState()
  let isOwn = true
  const { version } = await publishEntry(registry, {
    request: localToUpdateRequest(server, metadata),
    item: server,
    to: metadata,
    async prepare(entry, isCopy) {
      isOwn = !isCopy
      await setRemoteMeta(server.id, isCopy ? { sharedId: entry.id } : { remoteId: entry.id })
    },
  })
  const { organizationId } = metadata
  if (!isOwn) return
  await setRemoteMeta(server.id, {
    ...(version && { remoteVersion: version }),
    ...(organizationId && { organizationId }),
  })
}

/** The registry of connectors, as far as this window has asked for it. */
export const useMcpRemoteStore = create<McpRemoteState>()((set, get) => {
  const run = registryOperations()
  return {
    ...noLists,
    publicServers: [],
    ...registryLoads(
      {
        featured: () => cloud().mcpServers.getFeaturedMcpServers(),
        official: () => cloud().mcpServers.getOfficialMcpServers(),
        ofOrganization: (id) => cloud().mcpServers.getOrganizationMcpServers(id),
        mine: () => cloud().mcpServers.getMyMcpServers(),
        byId: (id) => cloud().mcpServers.getMcpServerById(id),
        search: (filter, skip) => cloud().mcpServers.getPublicMcpServers(filter, skip),
      },
      set,
      { get: () => get().publicServers, set: (publicServers) => set({ publicServers }) },
    ),
    installServer: (entry) => run(() => install(entry)),
    syncServer: ({ remoteId = '' }) =>
      run(async () => install(await dataOf(cloud().mcpServers.getMcpServerById(remoteId)))),
    publishServer: (server, metadata) =>
      run(() => publish(server, metadata).finally(() => reloadShared(get()))),
    withdrawServer: ({ remoteId = '', sharedId = remoteId }) =>
      run(async () => {
        await dataOf(cloud().mcpServers.withdrawMcpServer(sharedId))
        await reloadShared(get())
      }),
  }
})
