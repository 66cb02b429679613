import { Navigate, useNavigate, useParams } from 'react-router'
import { useExtensionGovernance } from '#renderer/extensions/governance'
import { useMcpPublication, useMcpRemoteStore } from '#renderer/extensions/registry'
import { useMcpStore } from '#renderer/extensions/stores'
import type { McpServer } from '#shared/extensions'
import { ShareExtension } from '../sharing/share-extension.tsx'
import { CONNECTORS_PATH } from './paths.ts'

const ShareConnector = ({ server }: { server: McpServer }) => {
  const navigate = useNavigate()
  const { publishServer, withdrawServer } = useMcpRemoteStore.getState()
  return (
    <ShareExtension
      kind="mcp"
      item={server}
      publication={useMcpPublication(server)}
      governance={useExtensionGovernance('mcp')}
      share={(metadata) => publishServer(server, metadata)}
      withdraw={() => withdrawServer(server)}
      onClose={() => void navigate(CONNECTORS_PATH)}
    />
  )
}

/** Shares the connector that the route names. */
export const SharedConnector = () => {
  const { serverId } = useParams()
  const server = useMcpStore(({ servers }) => servers.find(({ id }) => id === serverId))
  const isLoaded = useMcpStore((state) => state.isLoaded)
  if (server) return <ShareConnector server={server} />
  return isLoaded && <Navigate replace to={CONNECTORS_PATH} />
}
