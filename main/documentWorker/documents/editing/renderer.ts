import type { XmlElement } from '../../packages/index.ts'
import type { Inline } from '../markdown/index.ts'
import type { DocumentBlock } from './document-text.ts'

/** Makes text for a document in the look of what stands there. */
export interface Renderer {
  /** Paragraphs, or rows of the table beside them. What takes the place of a block looks as that one did. */
  readonly render: (markdown: string, beside: DocumentBlock, takesItsPlace: boolean) => string
  /** Letters like those of a run, which is bold or the like only if it still is said to be. */
  readonly renderRuns: (
    inlines: readonly Inline[],
    like: { readonly run: XmlElement; readonly part: string; readonly keepsMarks: boolean },
  ) => string
}
