import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'
import { useMcpRemoteStore } from './mcp-remote-store.ts'
import type { RegistryLists } from './registry-lists.ts'
import { useAgentSkillsRemoteStore } from './skills-remote-store.ts'

/** What the registry knows of something that is installed. */
export interface Publication {
  readonly entry: ExtensionRegistration | undefined
  /** Set when the person has published it. */
  readonly own: ExtensionRegistration | undefined
  readonly hasUpdate: boolean
}

type Installed = Pick<SkillSummary | McpServer, 'remoteId' | 'sharedId' | 'remoteVersion'>

const publicationOf = (item: Installed, lists: RegistryLists): Publication => {
  const { mine, organization, official, installed } = lists
  const isItem = ({ id }: ExtensionRegistration) => id === item.remoteId
  const isNewer = ({ version }: ExtensionRegistration) => Number(version) > Number(item.remoteVersion ?? 0)
  return {
    entry: [...installed, ...official, ...organization, ...mine].find(isItem),
    own: mine.find(({ id }) => id === (item.sharedId ?? item.remoteId)),
    hasUpdate: [...installed, ...organization, ...official].some((entry) => isItem(entry) && isNewer(entry)),
  }
}

const registries = { skill: useAgentSkillsRemoteStore, mcp: useMcpRemoteStore }

/** What the registry of its kind knows of a skill or a connector of the person. */
export const usePublication = (kind: ExtensionKind, item: Installed): Publication => {
  const useRegistry = registries[kind]
  return publicationOf(item, useRegistry())
}
