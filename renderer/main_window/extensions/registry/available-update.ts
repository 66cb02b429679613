import type { ExtensionRegistration } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'

/** Finds the entry of something installed, in lists of the registry, when its version is newer. */
export const findAvailableUpdate = (
  { remoteId, remoteVersion }: Pick<McpServer | SkillSummary, 'remoteId' | 'remoteVersion'>,
  ...lists: readonly (readonly ExtensionRegistration[])[]
): ExtensionRegistration | undefined =>
  remoteId === undefined
    ? undefined
    : lists.flat().find(({ id, version }) => id === remoteId && Number(version) > Number(remoteVersion ?? 0))
