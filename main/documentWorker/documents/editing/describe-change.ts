import type { OfficePackage } from '../../packages/index.ts'
import type { DocumentChange } from '../../protocol.ts'
import type { ReplaceOutcome } from './replace-text.ts'
import { TooComplexError } from './too-complex.ts'

/** Changes a file and says how that went. What would cost the person something is refused. */
export const describeChange = (
  file: OfficePackage,
  change: () => ReplaceOutcome,
  textOf: (file: OfficePackage) => string,
): DocumentChange => {
  try {
    const { count, isAmbiguous = false } = change()
    if (count === 0 || isAmbiguous) return { outcome: 'not-found', count }
    return { outcome: 'changed', count, bytes: file.pack(), markdown: textOf(file) }
  } catch (error) {
    if (error instanceof TooComplexError) return { outcome: 'refused', reason: error.message }
    throw error
  }
}
