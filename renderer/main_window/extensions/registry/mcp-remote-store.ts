import { create } from 'zustand'
import { cloud } from '#renderer/session'
import type { ExtensionRegistration } from '#shared/cloud'
import type { McpServer } from '#shared/extensions'
import { registryOperations } from './operations.ts'
import { noLists, type RegistryLists, type RegistryLoads, registryLoads } from './registry-lists.ts'
import type { ShareMetadata } from './share-metadata.ts'

interface McpRemoteState extends RegistryLists, RegistryLoads {
  /** What the last search of the marketplace found. */
  readonly publicServers: readonly ExtensionRegistration[]

  // Each of these has failed when `error` is set afterwards.
  installServer(entry: ExtensionRegistration): Promise<void>
  /** Takes over the newest version of a connector that came from the registry. */
  syncServer(server: McpServer): Promise<void>
  publishServer(server: McpServer, metadata: ShareMetadata): Promise<void>
  withdrawServer(server: McpServer): Promise<void>
}

/** The registry of connectors, as far as this window has asked for it. */
export const useMcpRemoteStore = create<McpRemoteState>()((set, get) => {
  const run = registryOperations((error) => set({ error }))
  const missing = () => run(() => Promise.reject(new Error('This is not possible yet.')))
  return {
    ...noLists,
    publicServers: [],
    ...registryLoads(
      {
        featured: () => cloud().mcpServers.getFeaturedMcpServers(),
        official: () => cloud().mcpServers.getOfficialMcpServers(),
        ofOrganization: (id) => cloud().mcpServers.getOrganizationMcpServers(id),
        mine: () => cloud().mcpServers.getMyMcpServers(),
        search: (filter, skip) => cloud().mcpServers.getPublicMcpServers(filter, skip),
      },
      set,
      { get: () => get().publicServers, set: (publicServers) => set({ publicServers }) },
    ),
    installServer: missing,
    syncServer: missing,
    publishServer: missing,
    withdrawServer: missing,
  }
})
