import type { Act } from '#shared/consent'
import type { savedContentOf } from '../../content/index.ts'

type FoundContent = ReturnType<ReturnType<typeof savedContentOf>['resolveStoredContent']>

/** Of a saved text the call names only the id. Whoever is asked about it sees what would really be written. */
export const withShownText = (acts: readonly Act[], { content, source }: FoundContent): readonly Act[] =>
  source === 'arg' ? acts : acts.map((act) => ({ ...act, shown: { content } }))
