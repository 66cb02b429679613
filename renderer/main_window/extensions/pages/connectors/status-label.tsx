import { useTranslation } from 'react-i18next'
import { TinyLabel } from '#renderer/design-system/tiny'
import type { McpServer } from '#shared/extensions'
import { describeMcpConnectionError } from './connection-error.ts'

const looks = {
  ok: { icon: 'connectionStatusOn', variant: 'diminished_success' },
  error: { icon: 'connectionOffline', variant: 'diminished_error' },
  unknown: { icon: 'connect', variant: 'diminished' },
} as const

export const busyKeys = { signIn: 'common:mcp.oauth.connecting', test: 'common:mcp.status.testing' } as const

interface StatusLabelProps {
  status: McpServer['connectionStatus']
  error?: string
  busy?: McpServer['busy']
}

/** Whether a server could be reached when it was last tried, or that it is being tried. */
export const StatusLabel = ({ status, error, busy }: StatusLabelProps) => {
  const { t } = useTranslation()
  if (busy) return <TinyLabel title={t(busyKeys[busy])} {...looks.unknown} />
  const title =
    status === 'error' && error
      ? t(`common:mcp.connectionError.${describeMcpConnectionError(error).kind}.title`)
      : t(`common:mcp.status.${status}`)
  return <TinyLabel title={title} {...looks[status]} />
}
