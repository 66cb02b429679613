import { z } from 'zod'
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

/**
 * The letter that the model asks for, or what it is told instead. The subject is empty when it has named none.
 * Fails when nothing has been written yet.
 */
export const readLetter = (
  context: ToolContext,
  { to = '', subject = '', cc = [], bcc = [], contentRef: named }: z.infer<z.ZodObject<typeof letterInput>>,
): Omit<EmailDraft, 'attachments'> | { readonly error: ToolFailure } => {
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
    to: splitEmailAddresses(to),
    cc: cc.flatMap(splitEmailAddresses),
    bcc: bcc.flatMap(splitEmailAddresses),
    subject: isReference ? '' : given,
    body,
  }
}
