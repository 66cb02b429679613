import { pageValues } from '#renderer/messaging'
import { AccountClient, RestClient } from '#shared/cloud'
import { type BuildMarks, getAuthRedirectUri, TAVICOR_ACCESS_TOKEN_STORE } from '#shared/session'
import { getOnLineStatus } from './online-status.ts'

declare global {
  interface Window extends BuildMarks {}
}

let account: AccountClient | undefined

/** The account calls of this window; they carry the access token of its session storage. */
export const accountClient = (): AccountClient => {
  account ??= new AccountClient(
    new RestClient({
      baseUrl: pageValues().config.apiUrl,
      isOnline: getOnLineStatus,
      readAccessToken: () => sessionStorage.getItem(TAVICOR_ACCESS_TOKEN_STORE),
    }),
  )
  return account
}

export const clientId = (): string => pageValues().config.clientId

/** Where the cloud's sign-in page sends the person back to. */
export const redirectUri = (): string => getAuthRedirectUri(pageValues().config, window)
