import type { WorkflowStep } from './records.ts'

/** A text that a run has read or written, which later steps and turns name by its id. */
export interface ContentLedgerItem {
  /** "s" and a number when it was read, "g" and a number when it was written. */
  readonly id: string
  readonly kind: 'observed' | 'generated'
  readonly label: string
  readonly text: string
  /** Where it comes from. */
  readonly url?: string
  /** In milliseconds since 1970. */
  readonly createdAt: number
  readonly toolCallId?: string
  /** The model gets only its id. */
  readonly byRefOnly?: boolean
  /** Only its beginning was kept, out of so many characters. */
  readonly truncated?: boolean
  readonly fullLength?: number
}

/** Ahead of the pages in what a search has found. The panel links those below it. */
export const SOURCES_HEADER = 'Top sources:'

export const CONTENT_LEDGER_MAX_ITEMS = 40
export const CONTENT_LEDGER_MAX_CHARS = 400_000

/** By their ids; the last one counts. */
export const contentLedgerById = (
  items: readonly ContentLedgerItem[],
): ReadonlyMap<string, ContentLedgerItem> =>
  new Map(items.filter(({ id }) => id).map((item) => [item.id, item]))

/** Which texts the steps have written or used. */
export const referencedContentIds = (
  steps: readonly Pick<WorkflowStep, 'producedContentId' | 'consumedContentIds'>[],
): ReadonlySet<string> =>
  new Set(
    steps.flatMap(({ producedContentId, consumedContentIds = [] }) => [
      ...(producedContentId ? [producedContentId] : []),
      ...consumedContentIds,
    ]),
  )

/** What goes first when there is too much; what a step has written or used and nobody can read again stays. */
const NEVER_DROPPED = 3
const keepPriority = ({ id, kind }: ContentLedgerItem, referenced: ReadonlySet<string>): number =>
  (referenced.has(id) ? 2 : 0) + (kind === 'observed' ? 0 : 1)

/** One that was only read can be read again, and would take the place of all others. */
const isTooLong = ({ kind, text }: ContentLedgerItem): boolean =>
  kind === 'observed' && text.length > CONTENT_LEDGER_MAX_CHARS

/** Oldest first. When there is too much, what nobody refers to is dropped, and what was only read before the rest. */
export const mergeContentLedger = (
  existing: readonly ContentLedgerItem[],
  incoming: readonly ContentLedgerItem[],
  referencedIds: Iterable<string> = [],
): readonly ContentLedgerItem[] => {
  const referenced = new Set(referencedIds)
  const all = contentLedgerById([...existing, ...incoming.filter(({ text }) => text)])
  const items = [...all.values()]
    .filter((item) => !isTooLong(item))
    .sort((one, other) => one.createdAt - other.createdAt)
  let characters = items.reduce((sum, { text }) => sum + text.length, 0)
  while (items.length > CONTENT_LEDGER_MAX_ITEMS || characters > CONTENT_LEDGER_MAX_CHARS) {
    const priorities = items.map((item) => keepPriority(item, referenced))
    const lowest = Math.min(...priorities)
    if (lowest === NEVER_DROPPED) break
    const [dropped] = items.splice(priorities.indexOf(lowest), 1)
    characters -= dropped?.text.length ?? 0
  }
  return items
}
