import { stripEncodedContent } from '#shared/accessibility'
import type { ContentLedgerItem } from '#shared/workflow'
import { noteReadingInFront } from '../consent/index.ts'
import { savedContentOf, unknownContent } from '../content/index.ts'
import { isAppOrDomainBlocked, type Tool, type ToolContext, type ToolRefusal } from '../tools/index.ts'

export interface TextInput {
  readonly text: string
  /** The saved texts from which the input was put together. */
  readonly items: readonly ContentLedgerItem[]
}

/**
 * The text that a tool is to work on: a saved one, else what the person has selected in their program, else the
 * document that is open there. Empty when there is none. Fails when one is named that there isn't: the result would
 * be of another text.
 */
export const findInput = async (
  context: ToolContext,
  reference: string | undefined,
  { name, takesDocument }: { readonly name: Tool['name']; readonly takesDocument: boolean },
): Promise<TextInput | ToolRefusal> => {
  const saved = savedContentOf(context)
  if (reference?.trim() && saved.getContentItems(reference).length === 0)
    throw new Error(unknownContent(reference).text)
  const source = saved.resolveTransformSource(context, reference)
  if (source) return { text: stripEncodedContent(source.text), items: source.items }
  const { callHost } = context
  // A selected text is only an offer, and nobody has to come back for it.
  if (takesDocument) await callHost('reach-window')
  const refusal = await isAppOrDomainBlocked(context, name)
  if (refusal) return refusal
  const selected = await callHost('read-selected-text')
  const text = selected?.trim() || !takesDocument ? selected : await callHost('read-open-document')
  if (text) noteReadingInFront(context)
  return { text: stripEncodedContent(text ?? ''), items: [] }
}
