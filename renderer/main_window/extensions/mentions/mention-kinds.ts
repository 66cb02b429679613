import {
  useEnabledMcpServers,
  useEnabledSkills,
  useMcpSync,
  useSkillsSync,
} from '#renderer/extensions/stores'
import { extensionTitle, type McpServer, type SkillSummary } from '#shared/extensions'
import type { IconName } from '#shared/theme'

/** A tool is a connector, which brings the assistant tools of others. */
type MentionKindId = 'skill' | 'tool'

interface MentionKind {
  readonly id: MentionKindId
  readonly icon: IconName
  /** Its entry in the menu of what can be added to a request. */
  readonly menuKey: string
  readonly removeKey: string
}

/** In the order in which they are offered. Another kind joins with an entry here, and its items in `useMentionItems`. */
export const mentionKinds: readonly MentionKind[] = [
  {
    id: 'skill',
    icon: 'ai',
    menuKey: 'common:skills.contextMenuItem',
    removeKey: 'common:skills.chipRemove',
  },
  {
    id: 'tool',
    icon: 'tools',
    menuKey: 'common:mcp.contextMenuItem',
    removeKey: 'common:mcp.chipRemove',
  },
]

/** The ids of what was chosen, by its kind. */
export type ChosenMentions = Readonly<Partial<Record<MentionKindId, readonly string[]>>>

export interface MentionItem extends Pick<MentionKind, 'icon' | 'removeKey'> {
  readonly kind: MentionKindId
  readonly id: string
  readonly name: string
  readonly description: string
}

const itemsOf = (kind: MentionKindId, found: readonly (SkillSummary | McpServer)[]): readonly MentionItem[] =>
  mentionKinds
    .filter(({ id }) => id === kind)
    .flatMap(({ icon, removeKey }) =>
      found.map((item) => {
        const { id, description } = item
        return { kind, icon, removeKey, id, name: extensionTitle(item), description }
      }),
    )

/** Everything that can be chosen, in the order of the kinds. It is kept up to date as long as a composer shows it. */
export const useMentionItems = (): readonly MentionItem[] => {
  useSkillsSync()
  useMcpSync()
  return [...itemsOf('skill', useEnabledSkills()), ...itemsOf('tool', useEnabledMcpServers())]
}
