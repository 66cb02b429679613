import { useTranslation } from 'react-i18next'
import { TinyLabel } from '#renderer/design-system/tiny'
import type { McpServer } from '#shared/extensions'
import { describeMcpConnectionError } from './connection-error.ts'

const looks = {
  ok: { icon: 'connectionStatusOn', variant: 'diminished_success' },
  error: { icon: 'connectionOffline', variant: 'diminished_error' },
  unknown: { icon: 'connect', variant: 'diminished' },
} as const

interface StatusLabelProps {
  status: McpServer['connectionStatus']
  error?: string
}

/** Whether a server could be reached when it was last tried. */
export const StatusLabel = ({ status, error }: StatusLabelProps) => {
  const { t } = useTranslation()
  const title =
    status === 'error' && error
      ? t(`common:mcp.connectionError.${describeMcpConnectionError(error).kind}.title`)
      : t(`common:mcp.status.${status}`)
  return <TinyLabel title={title} {...looks[status]} />
}
