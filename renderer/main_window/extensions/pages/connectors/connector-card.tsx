import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { EasyButton } from '#renderer/design-system/buttons'
import type { McpServer } from '#shared/extensions'
import { OwnActions } from '../own/own-actions.tsx'
import { OwnCard } from '../own/own-card.tsx'
import { StatusLabel } from './status-label.tsx'
import { syncConnector } from './sync-connector.ts'
import { enabledToolCount } from './tools.ts'
import { stopWaitingFor } from './use-connection.ts'

const Facts = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

/** One server of the person, with how many of its tools are on and whether it can be reached. */
export const McpServerCard = ({ server }: { server: McpServer }) => {
  const { t } = useTranslation()
  const { cachedTools, connectionStatus, lastError, busy } = server
  const stopWaiting = stopWaitingFor(server)
  const count = enabledToolCount(server)
  return (
    <OwnCard
      kind="mcp"
      item={server}
      actions={<OwnActions kind="mcp" item={server} />}
      sync={() => syncConnector(server)}
    >
      <Facts>
        {cachedTools.length > 0 && (
          <span>
            <strong>{count < cachedTools.length ? `${count}/${cachedTools.length}` : count}</strong>{' '}
            {t('common:mcp.tools.label')}
          </span>
        )}
        {(busy || connectionStatus !== 'ok') && (
          <StatusLabel status={connectionStatus} error={lastError} busy={busy} />
        )}
        {stopWaiting && (
          <EasyButton $color="text" onClick={stopWaiting}>
            {t('common:mcp.oauth.stopWaiting')}
          </EasyButton>
        )}
      </Facts>
    </OwnCard>
  )
}
