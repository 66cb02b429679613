import { HttpTransportType, type HubConnection, HubConnectionBuilder, LogLevel } from '@microsoft/signalr'
import {
  AccountClient,
  ControlClient,
  DeviceClient,
  McpServerClient,
  OrganizationClient,
  ProfileClient,
  RestClient,
  SkillClient,
} from '#shared/cloud'
import { localClient } from '#shared/config'
import type { Cloud } from '../index.ts'

/** Somebody who is signed in, with the application's own clients. */
export interface Person {
  readonly accessToken: string
  /** For calls that Norvanta itself never makes. */
  readonly rest: RestClient
  readonly account: AccountClient
  readonly devices: DeviceClient
  readonly profiles: ProfileClient
  readonly controls: ControlClient
  readonly organizations: OrganizationClient
  readonly skills: SkillClient
  readonly connectors: McpServerClient
  /** Signs in once more, as on another computer. */
  again(): Promise<Person>
  /** A connection to the hub that notes every event; it isn't started yet. */
  connection(token: string, options?: { readonly skipsNegotiation?: boolean }): HubConnection
}

const redirectUri = 'norvanta://authcallback'

/** How long a lost connection is tried again: longer than any test keeps the hub away. */
const RECONNECT_MS = 60_000

/** Makes an account, or signs in to the one that has this address. */
export const signUp = async (cloud: Cloud, email = 'ada@example.com', culture = 'en'): Promise<Person> => {
  const query = `client_id=${localClient.clientId}&redirect_uri=${redirectUri}&culture=${culture}`
  const response = await fetch(`${cloud.url}/signup/v2?${query}`, {
    method: 'POST',
    body: new URLSearchParams({ email, password: 'correct horse', firstName: 'Ada' }),
    headers: { Origin: cloud.url },
    redirect: 'manual',
  })
  const code = new URL(response.headers.get('location') ?? 'none:').searchParams.get('code') ?? ''
  let accessToken = ''
  const rest = new RestClient({
    baseUrl: cloud.url,
    isOnline: () => true,
    readAccessToken: () => accessToken,
  })
  const account = new AccountClient(rest)
  const { data } = await account.getToken(localClient.clientId, code, redirectUri)
  if (!data) throw new Error('Nobody was signed in')
  accessToken = data.access_token
  // Whoever a journey is about has used Norvanta before.
  await account.completeIntroduction({ interests: [] })
  return {
    accessToken,
    rest,
    account,
    devices: new DeviceClient(rest),
    profiles: new ProfileClient(rest),
    controls: new ControlClient(rest),
    organizations: new OrganizationClient(rest),
    skills: new SkillClient(rest),
    connectors: new McpServerClient(rest),
    again: () => signUp(cloud, email, culture),
    connection: (token, { skipsNegotiation = false } = {}) =>
      new HubConnectionBuilder()
        .withUrl(`${cloud.url}/hub`, {
          accessTokenFactory: () => token,
          ...(skipsNegotiation && { skipNegotiation: true, transport: HttpTransportType.WebSockets }),
        })
        .withAutomaticReconnect({
          nextRetryDelayInMilliseconds: ({ elapsedMilliseconds }) =>
            elapsedMilliseconds < RECONNECT_MS ? 50 : null,
        })
        .configureLogging(LogLevel.None)
        .build(),
  }
}
