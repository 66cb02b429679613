import { Navigate, useParams } from 'react-router'
import { extensionKinds } from '#renderer/extensions/entries'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { useMcpRemoteStore, usePublication } from '#renderer/extensions/registry'
import { useMcpStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import type { McpServer } from '#shared/extensions'
import { ShareExtension } from '../sharing/share-extension.tsx'

const ShareConnector = ({ server }: { server: McpServer }) => {
  const { publishServer, withdrawServer } = useMcpRemoteStore.getState()
  return (
    <ShareExtension
      kind="mcp"
      item={server}
      publication={usePublication('mcp', server)}
      governance={useExtensionGovernance('mcp')}
      share={(metadata) => publishServer(server, metadata)}
      withdraw={() => withdrawServer(server)}
      onClose={useWayUp(extensionKinds.mcp.path)}
    />
  )
}

/** Shares the connector that the route names. */
export const SharedConnector = () => {
  const { serverId } = useParams()
  const server = useMcpStore(({ servers }) => servers.find(({ id }) => id === serverId))
  const isLoaded = useMcpStore((state) => state.isLoaded)
  if (server) return <ShareConnector server={server} />
  return isLoaded && <Navigate replace to={extensionKinds.mcp.path} />
}
