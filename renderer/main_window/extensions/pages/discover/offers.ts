import { newestTimestamp } from '#renderer/extensions/entries'
import type { ExtensionKind, ExtensionRegistration } from '#shared/cloud'

/** How many entries a shelf of the marketplace shows. */
const SHELF_LENGTH = 8

/** One entry of a registry, and which registry that is. */
export interface Offer {
  readonly kind: ExtensionKind
  readonly entry: ExtensionRegistration
}

type Entries = readonly ExtensionRegistration[]

export const offersOf = (skills: Entries, servers: Entries): Offer[] => [
  ...skills.map((entry) => ({ kind: 'skill', entry }) as const),
  ...servers.map((entry) => ({ kind: 'mcp', entry }) as const),
]

/** A skill and a connector may have the same id. */
export const keyOf = ({ kind, entry }: Offer): string => `${kind}-${entry.id}`

export const firstOf = (offers: readonly Offer[]): Offer[] => offers.slice(0, SHELF_LENGTH)

/** What was published last, each entry once. Of those of the same moment, or of none, the first given stand first. */
export const newestOf = (offers: readonly Offer[]): Offer[] => {
  const once = new Map<string, Offer>()
  for (const offer of offers) if (!once.has(keyOf(offer))) once.set(keyOf(offer), offer)
  return firstOf([...once.values()].sort((a, b) => newestTimestamp(b.entry) - newestTimestamp(a.entry)))
}
