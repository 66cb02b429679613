import { handleIpcInvoke } from '#main/shell/ipc'
import type { ServiceConfig } from '#shared/config'
import type { TokenSeal } from './token-seal.ts'

/** The windows keep only a sealed refresh token; to renew the session they have it opened here. */
export const registerSessionRequests = (seal: TokenSeal, { clientSecret }: ServiceConfig): void => {
  handleIpcInvoke('session-seal-refresh-token', (_event, refreshToken) => seal.seal(refreshToken))
  handleIpcInvoke('session-open-refresh-token', (_event, sealed) => ({
    refreshToken: seal.open(sealed),
    clientSecret,
  }))
}
