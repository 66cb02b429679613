import { useTheme } from 'styled-components'
import { publishedIconUrl } from '#renderer/extensions/entries'
import { useExtensionRating } from '#renderer/extensions/offers'
import type { Publication } from '#renderer/extensions/registry'
import type { ExtensionKind } from '#shared/cloud'

/** What the dialog of something installed shows of its entry in the registry. */
export const usePublicationDetails = (kind: ExtensionKind, { entry }: Publication) => {
  const { mode } = useTheme()
  const { myRating, rate } = useExtensionRating(kind, entry)
  return {
    imageSrc: publishedIconUrl(entry, mode),
    ...(entry && { stats: entry, myRating, onRate: rate }),
  }
}
