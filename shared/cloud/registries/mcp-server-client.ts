import type { RestClient } from '../rest/index.ts'
import { getOAuthCredentials, mcpServerEndpoints } from './endpoints.ts'
import { RegistryClient } from './registry-client.ts'

/** The registry of MCP servers. */
export class McpServerClient extends RegistryClient {
  constructor(rest: RestClient) {
    super(rest, mcpServerEndpoints)
  }

  readonly getOfficialMcpServers = this.getOfficial
  readonly getFeaturedMcpServers = this.getFeatured
  readonly getPublicMcpServers = this.getPublic
  readonly getOrganizationMcpServers = this.getOfOrganization
  readonly getMyMcpServers = this.getMine
  readonly getMcpServerById = this.getById
  readonly createMcpServer = this.create
  readonly updateMcpServer = this.update
  readonly publishMcpServer = this.publish
  readonly submitMcpServerForReview = this.submitForReview
  readonly withdrawMcpServer = this.withdraw
  readonly enableMcpServer = this.enable
  readonly getEnabledMcpServers = this.getEnabled
  readonly ratePublicMcpServer = this.rate

  /** With these somebody signs in to a server whose publisher registered one client for all. */
  readonly getMcpOAuthCredentials = (id: string) => this.rest.call(getOAuthCredentials, {}, { id })
}
