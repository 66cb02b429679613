import type { SignOutStep } from '#renderer/session'
import { useMcpRemoteStore } from './mcp-remote-store.ts'
import { noLists } from './registry-lists.ts'
import { useAgentSkillsRemoteStore } from './skills-remote-store.ts'

/** The next user has other organizations, and has published other things. */
export const registrySignOut: SignOutStep = {
  name: 'registries',
  forget() {
    useAgentSkillsRemoteStore.setState({ ...noLists, publicSkills: [] })
    useMcpRemoteStore.setState({ ...noLists, publicServers: [] })
  },
}
