import { useMcpStore } from '#renderer/extensions/stores'
import type { McpServer } from '#shared/extensions'
import { type ConnectorDraft, headersOf, settingsOf } from './draft.ts'

/**
 * Stores a draft, and each secret by itself. The server is told as soon as there is one, so that whoever tries again
 * after a failure gets no second one.
 */
export const saveConnector = async (
  draft: ConnectorDraft,
  server: McpServer | undefined,
  tell: (server: McpServer) => void,
): Promise<McpServer> => {
  const store = useMcpStore.getState()
  const settings = settingsOf(draft, server)
  const { oauthClientId, authType } = settings
  // Another client has to be told in its own way: it ends the sign-in with the last one.
  let saved = await (server
    ? store.updateServer({ ...settings, id: server.id, oauthClientId: oauthClientId ? undefined : '' })
    : store.createServer(settings))
  tell(saved)
  const { id, secretEnvKeys = [], secretHeaderKeys = [], hasOauthClientSecret } = saved

  const isIn = (name: string) => (field: { name: string }) => field.name === name
  if (draft.transport === 'stdio') {
    for (const name of secretEnvKeys)
      if (!draft.environment.fields.some(isIn(name))) saved = await store.clearSecret(id, 'env', name)
  }
  const headers = draft.transport === 'stdio' ? [] : headersOf(draft).fields
  const isKept = (name: string) =>
    headers.some((field) => field.name === name && (field.isStored || field.value !== ''))
  // Other ways to be let in leave alone what isn't shown with them.
  const isShown = (name: string) =>
    [authType, server?.authType].includes('headers') || headers.some(isIn(name))
  for (const name of secretHeaderKeys)
    if (isShown(name) && !isKept(name)) saved = await store.clearSecret(id, 'header', name)
  for (const { name, value } of headers) if (value) saved = await store.setSecret(id, 'header', value, name)

  if (authType === 'apiKey' && draft.apiKey.trim())
    saved = await store.setSecret(id, 'apiKey', draft.apiKey.trim())
  if (authType === 'oauth' && oauthClientId)
    saved = await store.setOauthClientCredentials(id, {
      clientId: oauthClientId,
      clientSecret: draft.oauthClientSecret.trim(),
    })
  if (authType === 'oauth' && !oauthClientId && hasOauthClientSecret)
    saved = await store.clearSecret(id, 'oauthClientSecret')
  tell(saved)
  return saved
}
