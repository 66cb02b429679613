import type { TFunction } from 'i18next'
import { useTheme } from 'styled-components'
import { publishedIconUrl } from '#renderer/extensions/entries'
import { useExtensionRating } from '#renderer/extensions/offers'
import type { Publication } from '#renderer/extensions/registry'
import type { ExtensionKind } from '#shared/cloud'
import type { McpServer, SkillSummary } from '#shared/extensions'

/** Tells which version of something is installed; nothing where there was only ever one. */
export const versionFacts = (
  t: TFunction,
  { remoteVersion }: Pick<SkillSummary | McpServer, 'remoteVersion'>,
) => (remoteVersion ? [{ label: t('common:extensions.detail.version'), value: `v${remoteVersion}` }] : [])

/** What the dialog of something installed shows of its entry in the registry. */
export const usePublicationDetails = (kind: ExtensionKind, { entry }: Publication) => {
  const { mode } = useTheme()
  const { myRating, rate } = useExtensionRating(kind, entry)
  return {
    imageSrc: publishedIconUrl(entry, mode),
    ...(entry && { stats: entry, myRating, onRate: rate }),
  }
}
