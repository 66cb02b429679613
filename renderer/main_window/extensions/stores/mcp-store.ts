import { useEffect, useMemo } from 'react'
import { create } from 'zustand'
import { invokeFromRenderer, onRendererEvent } from '#renderer/messaging'
import type { SignOutStep } from '#renderer/session'
import type {
  McpConnectionResult,
  McpRemoteMeta,
  McpSecretKind,
  McpServer,
  McpServerCreateInput,
  McpServerUpdate,
} from '#shared/extensions'
import { latestAnswer } from '#shared/lib'

interface McpState {
  /** Servers that are switched on stand first, then they follow by their names. */
  servers: readonly McpServer[]
  /** A first answer has arrived, or failed to. */
  isLoaded: boolean
  isLoading: boolean

  load(): Promise<void>
  // What follows changes the servers alone; the list comes anew once the main process says so.
  createServer(input: McpServerCreateInput): Promise<McpServer>
  updateServer(change: McpServerUpdate): Promise<McpServer>
  /** Switches them off. */
  disableServers(ids: readonly string[]): Promise<void>
  deleteServer(id: string): Promise<void>
  setRequireApproval(id: string, requireApproval: boolean): Promise<McpServer>
  setDisabledTools(id: string, names: readonly string[]): Promise<McpServer>
  /** How much the model can hold, in tokens. */
  getContextWindow(): Promise<number>
  setSecret(id: string, kind: McpSecretKind, value: string, name?: string): Promise<McpServer>
  clearSecret(id: string, kind: McpSecretKind, name?: string): Promise<McpServer>
  setOauthClientCredentials(
    id: string,
    client: { clientId?: string; clientSecret?: string },
  ): Promise<McpServer>
  testConnection(id: string): Promise<McpConnectionResult>
  /** Answers once the person has signed in with their browser. */
  oauthConnect(id: string): Promise<McpServer>
  /** The sign-in that waits for the browser fails then. */
  cancelOauthConnect(id: string): Promise<void>
  oauthDisconnect(id: string): Promise<McpServer>
  /** Adds a server of the registry, or brings the one with the same `remoteId` up to date. */
  importRegistration(input: McpServerCreateInput, meta: McpRemoteMeta): Promise<McpServer>
  setRemoteMeta(id: string, meta: McpRemoteMeta): Promise<McpServer>
}

/** The services that the person who is signed in lets the assistant use, as the main process keeps them. */
export const useMcpStore = create<McpState>()((set) => {
  const list = latestAnswer(() => invokeFromRenderer('connectors-list'))
  return {
    servers: [],
    isLoaded: false,
    isLoading: false,

    async load() {
      set({ isLoading: true })
      const latest = await list()
      if (latest) set({ ...(latest.answer && { servers: latest.answer }), isLoaded: true, isLoading: false })
    },

    createServer: (input) => invokeFromRenderer('connectors-create', input),
    updateServer: (change) => invokeFromRenderer('connectors-update', change),
    disableServers: (ids) => invokeFromRenderer('connectors-disable', ids),
    deleteServer: (id) => invokeFromRenderer('connectors-delete', id),
    setRequireApproval: (...change) => invokeFromRenderer('connectors-set-require-approval', ...change),
    setDisabledTools: (...change) => invokeFromRenderer('connectors-set-disabled-tools', ...change),
    getContextWindow: () => invokeFromRenderer('connectors-context-window'),
    setSecret: (id, kind, value, name) => invokeFromRenderer('connectors-set-secret', id, kind, name, value),
    clearSecret: (...secret) => invokeFromRenderer('connectors-clear-secret', ...secret),
    setOauthClientCredentials: (...client) => invokeFromRenderer('connectors-set-oauth-client', ...client),
    testConnection: (id) => invokeFromRenderer('connectors-test', id),
    oauthConnect: (id) => invokeFromRenderer('connectors-sign-in', id),
    cancelOauthConnect: (id) => invokeFromRenderer('connectors-cancel-sign-in', id),
    oauthDisconnect: (id) => invokeFromRenderer('connectors-sign-out', id),
    importRegistration: (...server) => invokeFromRenderer('connectors-import-registration', ...server),
    setRemoteMeta: (id, meta) => invokeFromRenderer('connectors-set-remote-meta', id, meta),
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
