import type { Act } from '#shared/consent'
import type { savedContentOf } from '../../content/index.ts'

type FoundContent = ReturnType<ReturnType<typeof savedContentOf>['resolveStoredContent']>

/** Adds the text itself to the question, where the call names only the id of a saved one. */
export const withShownText = (acts: readonly Act[], { content, source }: FoundContent): readonly Act[] =>
  source === 'arg' ? acts : acts.map((act) => ({ ...act, shown: { content } }))
