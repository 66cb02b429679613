import { useEffect } from 'react'
import { useMcpStore, useSkillsStore } from '#renderer/extensions/stores'
import { useOrganizationStore } from '#renderer/session'
import { useMcpRemoteStore } from './mcp-remote-store.ts'
import type { RegistryLoads } from './registry-lists.ts'
import { useAgentSkillsRemoteStore } from './skills-remote-store.ts'

/** A text with the ids, which is the same as long as they are. */
const idsIn = (items: readonly { readonly id?: string | undefined }[]): string =>
  [...new Set(items.flatMap(({ id }) => id || []))].sort().join(' ')
const listOf = (ids: string): readonly string[] => ids.split(' ').filter(Boolean)

const useSync = (
  { loadOfficial, loadMine, loadOrganizations, loadInstalled }: RegistryLoads,
  items: readonly { readonly remoteId?: string }[],
): void => {
  const memberships = useOrganizationStore((state) => state.memberships)
  const organizations = idsIn(memberships.map(({ organizationId: id }) => ({ id })))
  const installed = idsIn(items.map(({ remoteId: id }) => ({ id })))
  useEffect(() => {
    void loadOfficial()
    void loadMine()
  }, [loadOfficial, loadMine])
  useEffect(() => void loadOrganizations(listOf(organizations)), [loadOrganizations, organizations])
  useEffect(() => void loadInstalled(listOf(installed)), [loadInstalled, installed])
}

/** Loads what concerns the person of the registry of skills, whenever a screen opens that shows it. */
export const useSkillRegistrySync = (): void =>
  useSync(
    useAgentSkillsRemoteStore.getState(),
    useSkillsStore(({ skills }) => skills),
  )

/** The same with connectors. */
export const useMcpRegistrySync = (): void =>
  useSync(
    useMcpRemoteStore.getState(),
    useMcpStore(({ servers }) => servers),
  )
