import { useTranslation } from 'react-i18next'
import { Navigate, useParams } from 'react-router'
import { DetailSection, ExtensionDetailDialog } from '#renderer/extensions/entries'
import { Governed, useMcpGovernanceGate } from '#renderer/extensions/governance'
import { usePublication } from '#renderer/extensions/registry'
import { useMcpStore } from '#renderer/extensions/stores'
import { useWayUp } from '#renderer/navigation'
import { classifyExtensionProvenance, extensionTitle, type McpServer } from '#shared/extensions'
import { ModeSection } from '../own/mode-section.tsx'
import { OwnActions } from '../own/own-actions.tsx'
import { ReviewSection } from '../sharing/review-section.tsx'
import { usePublicationDetails, versionFacts } from '../sharing/use-publication-details.ts'
import { tellFailure } from '../tell-failure.ts'
import { McpApprovalSwitch } from './approval-switch.tsx'
import { McpConnectionStatusRow } from './connection-row.tsx'
import { McpToolSelection } from './tool-selection.tsx'
import { enabledToolCount } from './tools.ts'
import { useConnection } from './use-connection.ts'
import { useToolChoice } from './use-tool-choice.ts'

const McpServerDetailDialog = ({ server }: { server: McpServer }) => {
  const { t } = useTranslation()
  const connection = useConnection(server, async (authType) =>
    authType ? useMcpStore.getState().updateServer({ id: server.id, authType }) : server,
  )
  const [disabledTools, chooseTools] = useToolChoice(server)
  const gate = useMcpGovernanceGate()
  const publication = usePublication('mcp', server)
  const details = usePublicationDetails('mcp', publication)
  const { setRequireApproval } = useMcpStore.getState()
  const close = useWayUp('..')
  const { id, cachedTools: tools } = server
  return (
    <ExtensionDetailDialog
      {...details}
      type="tool"
      title={extensionTitle(server)}
      provenance={classifyExtensionProvenance(server)}
      facts={[
        ...versionFacts(t, server),
        {
          label: t('common:extensions.detail.transport'),
          value: t(`common:mcp.transport.${server.transport}`),
        },
        ...(tools.length > 0
          ? [
              {
                value: t('common:mcp.status.toolsEnabledOf', {
                  enabled: enabledToolCount({ cachedTools: tools, disabledTools }),
                  total: tools.length,
                }),
              },
            ]
          : []),
      ]}
      description={server.description}
      headerActions={<OwnActions kind="mcp" item={server} onDeleted={close} />}
      headerActionsLabel={t('common:mcp.actions')}
      onClose={close}
    >
      <ReviewSection publication={publication} />
      <ModeSection kind="mcp" item={server} gate={gate} />
      <McpApprovalSwitch
        requireApproval={server.requireApproval}
        onToggle={(isRequired) => void setRequireApproval(id, isRequired).catch(tellFailure)}
      />
      <McpConnectionStatusRow connection={connection} />
      {tools.length > 0 ? (
        <McpToolSelection tools={tools} disabledTools={disabledTools} onChange={chooseTools} />
      ) : (
        <DetailSection title={t('common:mcp.tools.label')} description={t('common:mcp.tools.empty')} />
      )}
    </ExtensionDetailDialog>
  )
}

/** The server that the route names, above the page on which it was opened. */
export const OpenConnector = () => {
  const { serverId } = useParams()
  const server = useMcpStore((state) => state.servers.find(({ id }) => id === serverId))
  const isLoaded = useMcpStore((state) => state.isLoaded)
  const close = useWayUp('..')
  if (server)
    return (
      <Governed key={server.id} extensionType="tool" item={server} onClose={close}>
        <McpServerDetailDialog server={server} />
      </Governed>
    )
  return isLoaded && <Navigate replace to=".." />
}
