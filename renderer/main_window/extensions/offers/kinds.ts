import { useAgentSkillsRemoteStore, useMcpRemoteStore } from '#renderer/extensions/registry'
import { cloud } from '#renderer/session'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'

/** How an entry of each registry is installed, rated and found. */
export const offerKinds = {
  skill: {
    install: (entry: ExtensionRegistration) => useAgentSkillsRemoteStore.getState().installSkill(entry),
    rate: (id: string, rating: number) => cloud().skills.ratePublicSkill(id, { rating }),
    find: (id: string) => cloud().skills.getSkillById(id),
  },
  mcp: {
    install: (entry: ExtensionRegistration) => useMcpRemoteStore.getState().installServer(entry),
    rate: (id: string, rating: number) => cloud().mcpServers.ratePublicMcpServer(id, { rating }),
    find: (id: string) => cloud().mcpServers.getMcpServerById(id),
  },
} as const satisfies Record<ExtensionKind, object>
