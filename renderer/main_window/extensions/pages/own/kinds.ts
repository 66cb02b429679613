import { useAlertsStore } from '#renderer/alerts'
import { mcpModeOptions, skillModeOptions, useMcpStore, useSkillsStore } from '#renderer/extensions/stores'
import type { ExtensionKind } from '#shared/cloud'
import { extensionTitle, type McpServer, type SkillSummary } from '#shared/extensions'
import { i18n } from '#shared/localization'

/** The two kinds of extensions, with which screens do the same though each has texts and a store of its own. */
export const ownKinds = {
  skill: {
    modeLabelKey: 'common:skills.mode.label',
    modeOptions: skillModeOptions,
    managedOn: 'open',
    remove: (id: string) => useSkillsStore.getState().deleteSkill(id),
    /** By these it is found. */
    textsOf: ({ name, displayName = '', description, keywords = [] }: SkillSummary) => [
      name,
      displayName,
      description,
      ...keywords,
    ],
  },
  mcp: {
    modeLabelKey: 'common:mcp.mode.label',
    modeOptions: mcpModeOptions,
    managedOn: 'edit',
    remove: (id: string) => useMcpStore.getState().deleteServer(id),
    textsOf: ({ name, displayName = '', description, cachedTools }: McpServer) => [
      name,
      displayName,
      description,
      ...cachedTools.map((tool) => tool.name),
    ],
  },
} as const

/** Deletes one of them, and says so: who can't see the page notices nothing else. */
export const removeOwn = async (kind: ExtensionKind, item: SkillSummary | McpServer): Promise<void> => {
  await ownKinds[kind].remove(item.id)
  useAlertsStore.getState().showSuccess(i18n.t('common:macros.deleted', { name: extensionTitle(item) }))
}
