import { pageValues } from '#renderer/messaging'
import {
  AccountClient,
  ControlClient,
  DeviceClient,
  ProfileClient,
  RestClient,
  UsageClient,
} from '#shared/cloud'
import { type BuildMarks, getAuthRedirectUri, TAVICOR_ACCESS_TOKEN_STORE } from '#shared/session'
import { getOnLineStatus } from './online-status.ts'

declare global {
  interface Window extends BuildMarks {}
}

const connect = () => {
  const { apiUrl, analyticsUrl } = pageValues().config
  const clientFor = (baseUrl: string) =>
    new RestClient({
      baseUrl,
      isOnline: getOnLineStatus,
      readAccessToken: () => sessionStorage.getItem(TAVICOR_ACCESS_TOKEN_STORE),
    })
  const rest = clientFor(apiUrl)
  return {
    account: new AccountClient(rest),
    devices: new DeviceClient(rest),
    profiles: new ProfileClient(rest),
    controls: new ControlClient(rest),
    usage: new UsageClient(clientFor(analyticsUrl)),
  }
}

let clients: ReturnType<typeof connect> | undefined

/** The calls of the cloud by what they concern; they carry the access token of this window's storage. */
export const cloud = () => {
  clients ??= connect()
  return clients
}

export const clientId = (): string => pageValues().config.clientId

/** Where the cloud's sign-in page sends the person back to. */
export const redirectUri = (): string => getAuthRedirectUri(pageValues().config, window)
