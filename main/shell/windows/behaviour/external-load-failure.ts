import { LOAD_ABORTED } from '#main/shell/page'
import type { SignInLoadFailure } from '#shared/ipc'
import { isWebAddress } from '#shared/lib'

/** The framework numbers every failure of a secure connection's certificate in this range. */
const isCertificateError = (errorCode: number): boolean => errorCode >= -299 && errorCode <= -200

/** What to tell about a page that didn't load: nothing unless it is an outside one that truly failed. */
export const getExternalLoadFailure = (
  errorCode: number,
  failedUrl: string,
  entryUrl: string,
): SignInLoadFailure | null => {
  if (errorCode === LOAD_ABORTED || failedUrl.startsWith(entryUrl) || !isWebAddress(failedUrl)) return null
  return {
    host: new URL(failedUrl).hostname,
    reason: isCertificateError(errorCode) ? 'certificate' : 'network',
  }
}

export const isLoginRoute = (url: string): boolean =>
  URL.canParse(url) && /^#\/login(?:[/?]|$)/i.test(new URL(url).hash)
