import { getOnLineStatus } from '#renderer/design-system/hooks'
import { pageValues } from '#renderer/messaging'
import {
  AccountClient,
  ControlClient,
  DeviceClient,
  McpServerClient,
  ModelClient,
  OrganizationClient,
  ProfileClient,
  RestClient,
  SkillClient,
  UsageClient,
} from '#shared/cloud'
import { getAnalyticsApiUrl, getBaseApiUrl } from '#shared/config'
import { TAVICOR_ACCESS_TOKEN_STORE } from '#shared/session'

export const connect = () => {
  const { config } = pageValues()
  const clientFor = (baseUrl: string) =>
    new RestClient({
      baseUrl,
      isOnline: getOnLineStatus,
      readAccessToken: () => sessionStorage.getItem(TAVICOR_ACCESS_TOKEN_STORE),
    })
  const rest = clientFor(getBaseApiUrl(config))
  return {
    account: new AccountClient(rest),
    devices: new DeviceClient(rest),
    profiles: new ProfileClient(rest),
    controls: new ControlClient(rest),
    models: new ModelClient(rest),
    organizations: new OrganizationClient(rest),
    skills: new SkillClient(rest),
    mcpServers: new McpServerClient(rest),
    usage: new UsageClient(clientFor(getAnalyticsApiUrl(config))),
  }
}

export type Clients = ReturnType<typeof connect>
