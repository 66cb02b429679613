import type { WebContents } from 'electron'
import { handleIpcInvoke, onIpcEvent } from '#main/shell/ipc'
import type { ServiceConfig } from '#shared/config'
import { getTavicorClientSecret } from '#shared/session'
import type { KeptTokensFile } from './kept-tokens.ts'
import type { TokenSeal } from './token-seal.ts'

interface SessionWindows {
  isMainWindow(asker: WebContents): boolean
  /** Also from the browser's files, where a page's own removal leaves everything readable. */
  eraseWebStorage(): Promise<void>
}

/** The windows keep only sealed tokens; they have them opened here when they need one. */
export const registerSessionRequests = (
  seal: TokenSeal,
  config: ServiceConfig,
  keptTokens: KeptTokensFile,
  { isMainWindow, eraseWebStorage }: SessionWindows,
): void => {
  handleIpcInvoke('session-seal-refresh-token', (_event, refreshToken) => seal.seal(refreshToken))
  handleIpcInvoke('session-open-refresh-token', (_event, sealed) => ({
    refreshToken: seal.open(sealed),
    clientSecret: getTavicorClientSecret(config, {}),
  }))
  // Another window that is just starting during a sign-out would put the tokens back, and undo it.
  handleIpcInvoke('session-kept-tokens', ({ sender }) => (isMainWindow(sender) ? keptTokens.read() : null))
  handleIpcInvoke('session-erase-storage', eraseWebStorage)
  onIpcEvent('session-keep-tokens', (_event, tokens) => keptTokens.keep(tokens))
  handleIpcInvoke('devices-seal-token', (_event, token) => seal.seal(token))
  handleIpcInvoke('devices-open-token', (_event, sealed) => seal.open(sealed))
}
