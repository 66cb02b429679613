import { z } from 'zod'
import { type EmailDraft, encodeAtSignsInUrls } from '#shared/email'
import { savedContentOf } from '../content/index.ts'
import { defineFileTool, reading } from '../files/index.ts'
import { isAppOrDomainBlocked, type ToolContext, type ToolRefusal, texts } from '../tools/index.ts'
import { resolveEmailAttachments } from './attachments.ts'
import { describeEmailDraft } from './describe-draft.ts'
import { draftingActs, letterInput, readLetter } from './letter.ts'
import { fitBodyToMailtoLimit } from './shorten-body.ts'
import { writeEmailSubject } from './write-subject.ts'

/** Which program that is, nobody knows before it is asked for. */
const forbiddenMailProgram = async (context: ToolContext): Promise<ToolRefusal | null> => {
  if (context.settings.automationRules.length === 0) return null
  const app = await context.callHost('get-default-app', 'mailto')
  return isAppOrDomainBlocked(context, 'draft_email', [app ?? 'mail'])
}

/** Puts a text that was written before into an e-mail, which the person looks at and sends themselves. */
export const draftEmail = defineFileTool({
  name: 'draft_email',
  description: 'Open an e-mail draft with the text that was saved last, in the mail program (never sends).',
  touches: ({ attachments = [] }) => (attachments.length > 0 ? ['explorer'] : []),
  input: z.object({ ...letterInput, attachments: texts().describe('File paths') }),
  brings: 'nothing',
  acts: async ({ attachments = [], ...letter }, files) => {
    const acts = await Promise.all(attachments.map((path) => reading('file', () => path)(path, files)))
    return [...draftingActs(letter), ...acts.flat()]
  },
  run: async ({ attachments = [], ...asked }, files, context) => {
    const refusal = await forbiddenMailProgram(context)
    if (refusal) return refusal
    const { generationModel: model, callHost } = context
    const letter = readLetter(context, asked)
    if ('error' in letter) return letter.error
    const attached = await resolveEmailAttachments(files, attachments)
    if ('error' in attached) return attached.error
    const { body } = letter
    const draft: EmailDraft = {
      ...letter,
      subject: letter.subject || (await writeEmailSubject(model, body, attached.paths)),
      body: encodeAtSignsInUrls(body),
      attachments: attached.paths,
    }
    let outcome = await callHost('draft-email', { draft })
    const isTooLong = outcome.code === 'BODY_TOO_LONG_FOR_MAILTO'
    if (isTooLong) {
      const shorter = await fitBodyToMailtoLimit(model, body)
      const { text } = savedContentOf(context).registerContent(context, {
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
