import { useEffect, useRef } from 'react'
import { useMcpStore, useMcpSync, useSkillsStore, useSkillsSync } from '#renderer/extensions/stores'
import { useOrganizationStore } from '#renderer/session'
import { revokedExtensions } from './rules.ts'

/** Asks once for each id, until the list shows that it is switched off. A request that fails is made again. */
const useSwitchOff = (
  revoked: readonly string[],
  disable: (ids: readonly string[]) => Promise<void>,
): void => {
  const asked = useRef(new Set<string>())
  useEffect(() => {
    for (const id of asked.current) if (!revoked.includes(id)) asked.current.delete(id)
    const ids = revoked.filter((id) => !asked.current.has(id))
    if (ids.length === 0) return
    for (const id of ids) asked.current.add(id)
    disable(ids).catch((error: unknown) => {
      console.error('What an organization forbids could not be switched off:', error)
      for (const id of ids) asked.current.delete(id)
    })
  })
}

const none = { skillIds: [], serverIds: [] }

/**
 * Switches off the skills and connectors that the person's organizations don't allow: at the start, and as soon as
 * the rules or the lists change. It never switches anything on.
 */
export const useExtensionGovernanceEnforcement = (): void => {
  useSkillsSync()
  useMcpSync()
  const skills = useSkillsStore((state) => state.skills)
  const servers = useMcpStore((state) => state.servers)
  const { memberships, isInitialized } = useOrganizationStore()
  // Before the memberships are known, everything of an organization would seem to be forbidden.
  const { skillIds, serverIds } = isInitialized ? revokedExtensions(memberships, skills, servers) : none
  useSwitchOff(skillIds, useSkillsStore.getState().disableSkills)
  useSwitchOff(serverIds, useMcpStore.getState().disableServers)
}
