import { getDesktopDeepLinkScheme } from '#shared/build'
import { registryLimits } from '#shared/cloud'
import { type Accounts, localesOf } from '../accounts/index.ts'
import type { Mailbox } from '../mailbox/index.ts'
import type { Notifications } from '../notifications/index.ts'
import { fill, textsOf } from '../sign-in-pages/index.ts'
import type { State, StoredEntry } from './records.ts'
import type { Shelf } from './shelf.ts'

export const decisions = ['approve', 'requestChanges', 'remove'] as const
export type Decision = (typeof decisions)[number]

/** Something that people want to offer everybody, or do so already. */
export interface Submission {
  readonly entry: StoredEntry
  /** What the decision is about. */
  readonly state: State
  readonly email: string
}

interface ReviewsParts {
  readonly shelves: readonly Shelf[]
  readonly accounts: Accounts
  readonly mailbox: Mailbox
  readonly notifications: Notifications
  readonly clock: () => number
}

const stateFor = (decision: Decision, entry: StoredEntry): State | null | undefined => {
  if (decision === 'remove') return entry.public
  return entry.publicationStatus === 'PendingReview' ? entry.draft : null
}

/** What Norvanta's own people do: they decide what everybody finds in the marketplace. */
export class Reviews {
  readonly #parts: ReviewsParts

  constructor(parts: ReviewsParts) {
    this.#parts = parts
  }

  /** What waits for its review, the longest first. */
  get waiting(): Submission[] {
    return this.#submissions((entry) => stateFor('approve', entry))
  }

  get published(): Submission[] {
    return this.#submissions((entry) => stateFor('remove', entry))
  }

  /** Returns false when the entry isn't any more what the reviewer saw. */
  async decide(id: string, decision: Decision, seen: string, notes: string): Promise<boolean> {
    for (const { entries, kind } of this.#parts.shelves) {
      const decided = await entries.change((all) => {
        const entry = all.get(id)
        if (!entry || stateFor(decision, entry)?.modifiedDate !== seen) return null
        const changed = this.#after(entry, decision, notes.slice(0, registryLimits.notes))
        all.set(id, changed)
        return changed
      })
      if (!decided) continue
      await this.#tell(decided, decision, kind.name)
      return true
    }
    return false
  }

  #after(entry: StoredEntry, decision: Decision, notes: string): StoredEntry {
    const reviewed = { ...entry, lastReviewNotes: notes || null }
    if (decision === 'requestChanges') return { ...reviewed, publicationStatus: 'Rejected' }
    if (decision === 'remove') {
      // Its next version may be waiting meanwhile.
      const isWaiting = entry.publicationStatus === 'PendingReview'
      return { ...reviewed, public: null, publicationStatus: isWaiting ? 'PendingReview' : 'Removed' }
    }
    const publishedDate = new Date(this.#parts.clock()).toISOString()
    return { ...reviewed, publicationStatus: 'Published', public: { ...entry.draft, publishedDate } }
  }

  #submissions(stateOf: (entry: StoredEntry) => State | null | undefined): Submission[] {
    const { shelves, accounts } = this.#parts
    const entries = shelves.flatMap((shelf) => shelf.entries.filter((entry) => Boolean(stateOf(entry))))
    const found = entries.flatMap((entry) => {
      const state = stateOf(entry)
      // What comes with the cloud has no account and needs no review.
      const account = accounts.get(entry.accountId)
      return state && account ? { entry, state, email: account.email } : []
    })
    return found.sort((one, other) => one.state.modifiedDate.localeCompare(other.state.modifiedDate))
  }

  async #tell({ id, accountId, draft, lastReviewNotes }: StoredEntry, decision: Decision, name: string) {
    const { accounts, mailbox, notifications } = this.#parts
    const account = accounts.get(accountId)
    if (!account) return
    const texts = textsOf[localesOf(account).defaultLocale]
    const title = fill(texts.registry.decided[decision], 'name', draft.displayName)
    const section = name === 'skills' ? 'skills' : 'mcp'
    await mailbox.send({
      to: account.email,
      subject: title,
      text: lastReviewNotes ?? '',
      action: texts.shared.open,
      link: `${getDesktopDeepLinkScheme()}://extensions?${new URLSearchParams({ section, itemId: id })}`,
    })
    await notifications.post(accountId, {
      title,
      ...(lastReviewNotes && { markdown: lastReviewNotes }),
      notificationType: decision === 'approve' ? 'Success' : 'Warning',
    })
  }
}
