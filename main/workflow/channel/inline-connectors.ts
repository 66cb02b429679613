import type { OfferedConnector } from '#main/workflowWorker'
import type { InlineMcpServer } from '#shared/automation'
import { connectorSites, type ResolvedMcpConnection } from '#shared/extensions'

const idOf = ({ name }: InlineMcpServer): string => `automate-inline:${name}`

/** A connector that came with a request, as one that was chosen for the run. */
export const inlineMcpServerToCatalogEntry = (server: InlineMcpServer): OfferedConnector => {
  const { name, description, requireApproval, disabledTools } = server
  return {
    id: idOf(server),
    name,
    description,
    requireApproval,
    activation: 'manual',
    cachedTools: [],
    sites: connectorSites(server),
    ...(disabledTools && { disabledTools }),
  }
}

/** How the run reaches it. Whatever the request gives along may be a secret. */
export const inlineMcpServerToResolvedConnection = (server: InlineMcpServer): ResolvedMcpConnection => {
  const { name, description, ...connection } = server
  const given = server.transport === 'stdio' ? server.env : server.headers
  return {
    ...connection,
    serverId: idOf(server),
    serverKey: name,
    serverName: name,
    secrets: Object.values(given ?? {}).filter((value) => value),
  }
}

/** The way to a connector of the request, by its id. */
export const findInlineConnection = (
  servers: readonly InlineMcpServer[] = [],
  id: string,
): ResolvedMcpConnection | undefined => {
  const server = servers.find((one) => idOf(one) === id)
  return server && inlineMcpServerToResolvedConnection(server)
}
