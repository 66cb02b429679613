/** How the person presents what they share, and to whom. */
export interface ShareMetadata {
  readonly displayName: string
  readonly description: string
  readonly shortDescription: string
  readonly iconUrl?: string
  readonly darkModeIconUrl?: string
  readonly categories: readonly string[]
  /** The registry counts when it is left out. */
  readonly version?: string
  /** The organization whose members get it; without one it is for everybody, once it was reviewed. */
  readonly organizationId?: string
  /** For the reviewer. */
  readonly notes?: string
}
