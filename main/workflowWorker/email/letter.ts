import { z } from 'zod'
import type { Act } from '#shared/consent'
import { type EmailDraft, splitEmailAddresses, stripMarkdownForPlainText } from '#shared/email'
import { inOneLine } from '#shared/lib'
import { contentRef, isContentRef, savedContentOf, unknownContent } from '../content/index.ts'
import { type ToolContext, type ToolFailure, texts } from '../tools/index.ts'

export const letterInput = {
  to: z.string().optional(),
  subject: z.string().optional(),
  cc: texts(),
  bcc: texts(),
  contentRef,
}

type LetterInput = z.infer<z.ZodObject<typeof letterInput>>

const peopleOf = ({ to = '', cc = [], bcc = [] }: LetterInput): Pick<EmailDraft, 'to' | 'cc' | 'bcc'> => ({
  to: splitEmailAddresses(to),
  cc: cc.flatMap(splitEmailAddresses),
  bcc: bcc.flatMap(splitEmailAddresses),
})

/** Says what a letter means that nobody has sent yet. Whoever presses "Send" then sends what the person may not have seen. */
export const draftingActs = (input: LetterInput): Act[] => {
  const { to, cc, bcc } = peopleOf(input)
  return [
    { does: 'write', target: '' },
    ...[...to, ...cc, ...bcc].map((target): Act => ({ does: 'address', target })),
  ]
}

/**
 * The letter that the model asks for, or what it is told instead. The subject is empty when it has named none.
 * Fails when nothing has been written yet.
 */
export const readLetter = (
  context: ToolContext,
  input: LetterInput,
): Omit<EmailDraft, 'attachments'> | { readonly error: ToolFailure } => {
  const { subject = '', contentRef: named } = input
  // Behind a line break another header of the e-mail would begin.
  const given = inOneLine(subject)
  const saved = savedContentOf(context)
  // Some models name the text in the place of the subject.
  const isReference = isContentRef(given) && saved.getContentItems(given).length > 0
  const reference = named || (isReference ? given : undefined)
  if (reference && saved.getContentItems(reference).length === 0) return { error: unknownContent(reference) }
  const body = stripMarkdownForPlainText(saved.resolveStoredContent(context, undefined, reference).content)
  if (!body)
    throw new Error(
      'No content available to include in the email body. Use OBSERVE or TRANSFORM tools to generate content first.',
    )
  return {
    ...peopleOf(input),
    subject: isReference ? '' : given,
    body,
  }
}
