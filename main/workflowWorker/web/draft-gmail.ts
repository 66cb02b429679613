import { z } from 'zod'
import {
  describeEmailDraft,
  draftingActs,
  letterInput,
  readLetter,
  writeEmailSubject,
} from '../email/index.ts'
import { defineTool, failed } from '../tools/index.ts'
import { detectGoogleSignInRequired, openGooglePage } from './google-pages.ts'

const MAIL_HOST = 'mail.google.com'
/** Google's servers refuse longer addresses, and the letter is part of it. */
const LONGEST_ADDRESS = 8000

/** For people who write their e-mails in Gmail, and have no mail program. */
export const draftGmail = defineTool({
  name: 'draft_gmail',
  category: 'output',
  description: 'Open an e-mail draft with the text that was saved last, in Gmail (never sends).',
  isOffered: ({ words }) => /gmail|google mail/i.test(words),
  input: z.object(letterInput),
  touches: () => ['browser', MAIL_HOST],
  brings: 'nothing',
  acts: draftingActs,
  run: async (input, context) => {
    const letter = readLetter(context, input)
    if ('error' in letter) return letter.error
    const { to, cc, bcc, body } = letter
    const subject = letter.subject || (await writeEmailSubject(context.generationModel, body, []))
    const fields = new URLSearchParams({
      view: 'cm',
      fs: '1',
      to: to.join(','),
      cc: cc.join(','),
      bcc: bcc.join(','),
      su: subject,
      body,
    })
    const address = `https://${MAIL_HOST}/mail/?${fields}`
    if (address.length > LONGEST_ADDRESS)
      return failed(
        'Error: This text is too long for a draft in Gmail. Shorten it with summarize_text first, or use draft_email.',
      )
    const page = await openGooglePage(context, address, 'Gmail')
    const signIn = await detectGoogleSignInRequired(context, page, [MAIL_HOST], 'Gmail')
    if (signIn) return signIn
    // Somebody who works on elsewhere may make no room for it, and finds the draft there later.
    await context.callHost('browser-show', true, page.tabId).catch(() => context.signal.throwIfAborted())
    const draft = { ...letter, subject, attachments: [] }
    return `${describeEmailDraft(draft, { success: true }, false)} It waits in the Norvanta browser, where the user sends it.`
  },
})
