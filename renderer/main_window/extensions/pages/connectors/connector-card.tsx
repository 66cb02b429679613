import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { TinyLabel } from '#renderer/design-system/tiny'
import { EntryCard, provenanceLabel, publishedIconUrl } from '#renderer/extensions/entries'
import { useMcpPublication } from '#renderer/extensions/registry'
import { mcpModeFor, mcpModeOptions, mcpModeTagVariant } from '#renderer/extensions/stores'
import { classifyExtensionProvenance, type McpServer } from '#shared/extensions'
import { PublicationState } from '../sharing/publication-state.tsx'
import { McpServerRowActions } from './connector-actions.tsx'
import { connectorPath } from './paths.ts'
import { StatusLabel } from './status-label.tsx'
import { syncConnector } from './sync-connector.ts'
import { enabledToolCount } from './tools.ts'

const Facts = styled.div`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  gap: 0.25rem 0.75rem;
  color: ${({ theme }) => theme.color.textBody};
  font-size: 0.8125rem;
`

/** One server of the person. It opens wherever it is pressed. */
export const McpServerCard = ({ server }: { server: McpServer }) => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { cachedTools, connectionStatus, lastError } = server
  const mode = mcpModeFor(server)
  const label = mcpModeOptions(t).find(({ value }) => value === mode)?.label ?? ''
  const count = enabledToolCount(server)
  const theme = useTheme()
  const publication = useMcpPublication(server)
  return (
    <EntryCard
      type="tool"
      title={server.name}
      src={publishedIconUrl(publication.entry, theme.mode)}
      description={server.description}
      descriptionPrefix={provenanceLabel(classifyExtensionProvenance(server), t)}
      tags={<TinyLabel title={label} variant={mcpModeTagVariant(mode)} />}
      actions={<McpServerRowActions server={server} />}
      onClick={() => void navigate(connectorPath(server.id))}
    >
      <Facts>
        {cachedTools.length > 0 && (
          <span>
            <strong>{count < cachedTools.length ? `${count}/${cachedTools.length}` : count}</strong>{' '}
            {t('common:mcp.tools.label')}
          </span>
        )}
        {connectionStatus !== 'ok' && <StatusLabel status={connectionStatus} error={lastError} />}
      </Facts>
      <PublicationState publication={publication} sync={() => syncConnector(server)} />
    </EntryCard>
  )
}
