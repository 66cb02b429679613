import { type Outcome, useMcpRemoteStore } from '#renderer/extensions/registry'
import { useMcpStore } from '#renderer/extensions/stores'
import { publish } from '#shared/events'
import type { McpServer } from '#shared/extensions'
import { i18n } from '#shared/localization'

/** Takes over a connector's newer version, and says so when it can't be used as before. */
export const syncConnector = async (server: McpServer): Promise<Outcome> => {
  const error = await useMcpRemoteStore.getState().syncServer(server)
  const now = useMcpStore.getState().servers.find(({ id }) => id === server.id)
  if (server.enabled && now && !now.enabled)
    publish('alertWarning', { message: i18n.t('common:extensions.leadsElsewhere', { name: now.name }) })
  return error
}
