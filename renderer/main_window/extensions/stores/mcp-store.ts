import { useEffect, useMemo } from 'react'
import { create } from 'zustand'
import { invokeFromRenderer, onRendererEvent, requestTo } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import type { McpSecretKind, McpServer } from '#shared/extensions'
import { latestAnswer } from '#shared/lib'

/** They change the servers alone; the list comes anew once the main process says so. */
const requests = {
  createServer: requestTo('connectors-create'),
  updateServer: requestTo('connectors-update'),
  disableServers: requestTo('connectors-disable'),
  deleteServer: requestTo('connectors-delete'),
  setRequireApproval: requestTo('connectors-set-require-approval'),
  setDisabledTools: requestTo('connectors-set-disabled-tools'),
  getContextWindow: requestTo('connectors-context-window'),
  setSecret: (id: string, kind: McpSecretKind, value: string, name?: string) =>
    invokeFromRenderer('connectors-set-secret', id, kind, name, value),
  clearSecret: requestTo('connectors-clear-secret'),
  setOauthClientCredentials: requestTo('connectors-set-oauth-client'),
  testConnection: requestTo('connectors-test'),
  oauthConnect: requestTo('connectors-sign-in'),
  cancelOauthConnect: requestTo('connectors-cancel-sign-in'),
  oauthDisconnect: requestTo('connectors-sign-out'),
  importRegistration: requestTo('connectors-import-registration'),
  setRemoteMeta: requestTo('connectors-set-remote-meta'),
}

type McpState = typeof requests & {
  /** Servers that are switched on stand first, then they follow by their names. */
  servers: readonly McpServer[]
  /** A first answer has arrived, or failed to. */
  isLoaded: boolean
  load(): Promise<void>
}

/** The services that the person who is signed in lets the assistant use, as the main process keeps them. */
export const useMcpStore = create<McpState>()((set) => {
  const list = latestAnswer(() => invokeFromRenderer('connectors-list'))
  return {
    ...requests,
    servers: [],
    isLoaded: false,
    async load() {
      const latest = await list()
      if (latest) set({ ...(latest.answer && { servers: latest.answer }), isLoaded: true })
    },
  }
})

/** Keeps the list in step with the main process as long as something shows it. */
export const useMcpSync = (): void =>
  useEffect(() => {
    const { load } = useMcpStore.getState()
    void load()
    return onRendererEvent('connectors-changed', () => void load())
  }, [])

export const useEnabledMcpServers = (): readonly McpServer[] => {
  const servers = useMcpStore((state) => state.servers)
  return useMemo(() => servers.filter(({ enabled }) => enabled), [servers])
}

/** The next user's services are another list. */
export const connectorsSignOut: SignOutStep = {
  name: 'connectors',
  forget: () => useMcpStore.setState({ servers: [], isLoaded: false }),
}
