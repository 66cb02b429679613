import {
  useEnabledMcpServers,
  useEnabledSkills,
  useMcpSync,
  useSkillsSync,
} from '#renderer/extensions/stores'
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

interface Described {
  readonly id: string
  readonly name: string
  readonly description: string
}

export interface MentionItem extends Described, Pick<MentionKind, 'icon' | 'removeKey'> {
  readonly kind: MentionKindId
}

const itemsOf = (kind: MentionKindId, found: readonly Described[]): readonly MentionItem[] =>
  mentionKinds
    .filter(({ id }) => id === kind)
    .flatMap(({ icon, removeKey }) =>
      found.map(({ id, name, description }) => ({ kind, icon, removeKey, id, name, description })),
    )

/** Everything that can be chosen, in the order of the kinds. It is kept up to date as long as a composer shows it. */
export const useMentionItems = (): readonly MentionItem[] => {
  useSkillsSync()
  useMcpSync()
  return [...itemsOf('skill', useEnabledSkills()), ...itemsOf('tool', useEnabledMcpServers())]
}
