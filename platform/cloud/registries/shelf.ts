import type { Collection, Store } from '../store/index.ts'
import { entrySchema, type StoredEntry, type Use, useSchema } from './records.ts'
import type { Kind } from './rights.ts'

/** Everything that is kept of the skills, or of the connectors. */
export interface Shelf {
  readonly kind: Kind
  readonly entries: Collection<StoredEntry>
  readonly uses: Collection<Use>
}

export const openShelf = async (store: Store, kind: Kind): Promise<Shelf> => ({
  kind,
  entries: await store.collection(`registry-${kind.name}`, entrySchema),
  uses: await store.collection(`registry-${kind.name}-uses`, useSchema),
})
