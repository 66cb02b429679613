import type { ShareMetadata } from '#renderer/extensions/registry'

/** What stands in the dialog's fields, and who is to get it. */
export interface ShareForm {
  readonly target: 'organization' | 'public'
  readonly organizationId: string
  readonly displayName: string
  readonly description: string
  readonly shortDescription: string
  readonly iconUrl: string
  readonly darkModeIconUrl: string
  /** With commas between them. */
  readonly categories: string
  readonly notes: string
}

export const metadataOf = ({
  target,
  organizationId,
  categories,
  notes,
  ...texts
}: ShareForm): ShareMetadata => ({
  ...texts,
  categories: categories
    .split(/[,、，]/)
    .map((category) => category.trim())
    .filter(Boolean),
  ...(target === 'public' ? { notes } : { organizationId }),
})
