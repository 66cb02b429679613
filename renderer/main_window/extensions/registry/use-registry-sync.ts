import { useEffect } from 'react'
import { useOrganizationStore } from '#renderer/session'
import { useMcpRemoteStore } from './mcp-remote-store.ts'
import type { RegistryLoads } from './registry-lists.ts'
import { useAgentSkillsRemoteStore } from './skills-remote-store.ts'

const useSync = ({ loadOfficial, loadMine, loadOrganizations }: RegistryLoads): void => {
  const memberships = useOrganizationStore((state) => state.memberships)
  const organizationIds = memberships.flatMap(({ organizationId }) => organizationId || []).join(' ')
  useEffect(() => {
    void loadOfficial()
    void loadMine()
  }, [loadOfficial, loadMine])
  useEffect(
    () => void loadOrganizations(organizationIds.split(' ').filter(Boolean)),
    [loadOrganizations, organizationIds],
  )
}

/** Loads what concerns the person of the registry of skills, whenever a screen opens that shows it. */
export const useSkillRegistrySync = (): void => useSync(useAgentSkillsRemoteStore.getState())

/** The same with connectors. */
export const useMcpRegistrySync = (): void => useSync(useMcpRemoteStore.getState())
