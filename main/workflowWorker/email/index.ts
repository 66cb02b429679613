import { z } from 'zod'
import {
  type EmailDraft,
  encodeAtSignsInUrls,
  splitEmailAddresses,
  stripMarkdownForPlainText,
} from '#shared/email'
import { inOneLine } from '#shared/lib'
import { contentRef, savedContentOf, unknownContent } from '../content/index.ts'
import { defineFileTool } from '../files/index.ts'
import { isAppOrDomainBlocked, type ToolContext, type ToolRefusal, texts } from '../tools/index.ts'
import { resolveEmailAttachments } from './attachments.ts'
import { describeEmailDraft } from './describe-draft.ts'
import { fitBodyToMailtoLimit } from './shorten-body.ts'
import { writeEmailSubject } from './write-subject.ts'

/** Which program that is, nobody knows before it is asked for. */
const forbiddenMailProgram = async (context: ToolContext): Promise<ToolRefusal | null> => {
  if (!context.settings.automationRules?.length) return null
  const app = await context.callHost('get-default-app', 'mailto')
  return isAppOrDomainBlocked(context, 'draft_email', [app ?? 'mail'])
}

/** Some models name the text in the place of the subject: "g2", or "s1,s2". */
const isContentRef = (text: string): boolean => /^[sg]\d+(?:[\s,;]+[sg]\d+)*$/i.test(text)

/** Puts a text that was written before into an e-mail, which the person looks at and sends themselves. */
export const draftEmail = defineFileTool({
  name: 'draft_email',
  description: 'Open an e-mail draft with the text that was saved last, in the mail program (never sends).',
  touches: () => [],
  input: z.object({
    to: z.string().optional(),
    subject: z.string().optional(),
    cc: texts(),
    bcc: texts(),
    attachments: texts().describe('File paths'),
    contentRef,
  }),
  run: async ({ to = '', subject: asked = '', cc = [], bcc = [], ...more }, files, context) => {
    const refusal = await forbiddenMailProgram(context)
    if (refusal) return refusal
    const { generationModel: model, callHost } = context
    // Behind a line break another header of the e-mail would begin.
    const given = inOneLine(asked)
    const saved = savedContentOf(context)
    const isReference = isContentRef(given) && saved.getContentItems(given).length > 0
    const reference = more.contentRef || (isReference ? given : undefined)
    if (reference && saved.getContentItems(reference).length === 0) return unknownContent(reference)
    const { content } = saved.resolveStoredContent(context, undefined, reference)
    const body = stripMarkdownForPlainText(content)
    if (!body)
      throw new Error(
        'No content available to include in the email body. Use OBSERVE or TRANSFORM tools to generate content first.',
      )
    const attached = await resolveEmailAttachments(files, more.attachments ?? [])
    if ('error' in attached) return attached.error
    const draft: EmailDraft = {
      to: splitEmailAddresses(to),
      cc: cc.flatMap(splitEmailAddresses),
      bcc: bcc.flatMap(splitEmailAddresses),
      subject: (!isReference && given) || (await writeEmailSubject(model, body, attached.paths)),
      body: encodeAtSignsInUrls(body),
      attachments: attached.paths,
    }
    let outcome = await callHost('draft-email', { draft })
    const isTooLong = outcome.code === 'BODY_TOO_LONG_FOR_MAILTO'
    if (isTooLong) {
      const shorter = await fitBodyToMailtoLimit(model, body)
      const { text } = saved.registerContent(context, {
        kind: 'generated',
        label: 'Shortened email body',
        text: shorter,
      })
      const request = { draft: { ...draft, body: encodeAtSignsInUrls(text) }, mailtoOnly: true }
      outcome = await callHost('draft-email', request)
    }
    if (!outcome.success) throw new Error(outcome.error || 'The mail app did not open the draft.')
    return describeEmailDraft(draft, outcome, isTooLong)
  },
})
