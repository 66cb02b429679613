import { useState } from 'react'
import { useMcpStore } from '#renderer/extensions/stores'
import { failureText } from '#renderer/messaging'
import type { McpServer } from '#shared/extensions'
import { describeMcpConnectionError } from './connection-error.ts'

/** How a server stands. */
export interface ConnectionState {
  readonly status: McpServer['connectionStatus']
  readonly error?: string
  /** People sign in to it with their browser, and haven't yet. */
  readonly needsSignIn: boolean
  readonly isSignedIn: boolean
}

export interface Connection extends ConnectionState {
  readonly busy?: 'test' | 'signIn'
  test(): Promise<void>
  /** Signs in anew before. */
  reconnect(): Promise<void>
  signOut(): Promise<void>
  /** Ends the wait for the person's browser, as long as there is one. */
  readonly stopWaiting?: () => void
  /** Has the person sign in to a server that was to let them in without. */
  readonly signIn?: () => Promise<void>
}

/** A server. One that isn't stored yet has only a way to sign in. */
type Server = Pick<McpServer, 'authType'> &
  Partial<Pick<McpServer, 'id' | 'transport' | 'oauthConnected' | 'connectionStatus' | 'lastError' | 'busy'>>

const stateOf = (server: Server, failure: string | undefined): ConnectionState => {
  const { authType, oauthConnected = false, connectionStatus: status = 'unknown', lastError } = server
  const needsSignIn = authType === 'oauth' && !oauthConnected
  return {
    // What was reached before somebody signed out says nothing of now.
    status: failure ? 'error' : needsSignIn && status === 'ok' ? 'unknown' : status,
    error: failure ?? (status === 'error' ? lastError : undefined),
    needsSignIn,
    isSignedIn: authType === 'oauth' && oauthConnected,
  }
}

/** Ends the wait for the person's browser; undefined as long as nobody waits for it. */
export const stopWaitingFor = ({ id, busy }: Pick<Server, 'id' | 'busy'>): (() => void) | undefined =>
  id && busy === 'signIn' ? () => void useMcpStore.getState().cancelOauthConnect(id) : undefined

/**
 * Connects to a server and signs in to it. While that goes on, the state is the one from before: the server changes
 * in several steps.
 */
export const useConnection = (
  server: Server,
  /**
   * Gives the server as it is stored, with another way to be let in where one is named; nothing where it can't be
   * stored yet.
   */
  prepare: (authType?: 'oauth') => Promise<McpServer | undefined>,
): Connection => {
  const [running, setRunning] = useState<{
    busy: 'test' | 'signIn'
    before: ConnectionState
    stopWaiting?: () => void
  }>()
  /** Why a sign-in failed; what a test found is kept with the server. */
  const [failure, setFailure] = useState<string>()
  const state = stateOf(server, failure)

  // What went wrong last time is being tried again.
  const { error: _former, ...rest } = state
  const before: ConnectionState = { ...rest, status: state.status === 'error' ? 'unknown' : state.status }

  const run = async (busy: 'test' | 'signIn', task: () => Promise<void>) => {
    setRunning({ busy, before })
    try {
      await task()
      setFailure(undefined)
    } catch (error) {
      // Across processes a failure gets words before it that say nothing to people.
      setFailure(failureText(error))
    }
    await useMcpStore.getState().load()
    setRunning(undefined)
  }
  const connect = (isSignInWanted: boolean, authType?: 'oauth') =>
    run('test', async () => {
      const stored = await prepare(authType)
      if (!stored) return
      const { oauthConnect, cancelOauthConnect, testConnection } = useMcpStore.getState()
      if (stored.authType === 'oauth' && (isSignInWanted || !stored.oauthConnected)) {
        let isUnwanted = false
        const stopWaiting = () => {
          isUnwanted = true
          void cancelOauthConnect(stored.id)
        }
        setRunning({ busy: 'signIn', before, stopWaiting })
        try {
          await oauthConnect(stored.id)
        } catch (error) {
          // People know that they ended it themselves.
          if (isUnwanted) return
          throw error
        }
        setRunning({ busy: 'test', before })
      }
      await testConnection(stored.id)
    })
  const isLockedOut =
    server.transport !== 'stdio' &&
    server.authType === 'none' &&
    describeMcpConnectionError(state.error ?? '').kind === 'authExpired'
  return {
    ...(running?.before ?? state),
    // It may go on since before somebody came here.
    busy: running ? running.busy : server.busy,
    stopWaiting: running ? running.stopWaiting : stopWaitingFor(server),
    test: () => connect(false),
    reconnect: () => connect(true),
    ...(isLockedOut && { signIn: () => connect(true, 'oauth') }),
    signOut: () =>
      run('signIn', async () => {
        if (server.id) await useMcpStore.getState().oauthDisconnect(server.id)
      }),
  }
}
