import { useAgentSkillsRemoteStore, useMcpRemoteStore } from '#renderer/extensions/registry'
import { cloud } from '#renderer/session'
import type { ExtensionRegistration } from '#shared/cloud'

/** What the registries offer: skills, and connectors. */
export type OfferKind = 'skill' | 'mcp'

/** How each of the two is installed and rated, and where its installed copies are managed. */
export const offerKinds = {
  skill: {
    type: 'skill',
    managePath: '/extensions/skills',
    install: (entry: ExtensionRegistration) => useAgentSkillsRemoteStore.getState().installSkill(entry),
    rate: (id: string, rating: number) => cloud().skills.ratePublicSkill(id, { rating }),
    find: (id: string) => cloud().skills.getSkillById(id),
  },
  mcp: {
    type: 'tool',
    managePath: '/extensions/connectors',
    install: (entry: ExtensionRegistration) => useMcpRemoteStore.getState().installServer(entry),
    rate: (id: string, rating: number) => cloud().mcpServers.ratePublicMcpServer(id, { rating }),
    find: (id: string) => cloud().mcpServers.getMcpServerById(id),
  },
} as const
