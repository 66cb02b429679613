import { createLogger } from '#main/node'
import type { EmailDraft, EmailDraftResult } from '#shared/email'
import { buildMailtoUrl } from './mailto.ts'
import type { EmailParts } from './parts.ts'

const logger = createLogger('[EmailDraftService]')

/** Some programs run on in the foreground. */
const LIMIT_MS = 10_000

const withOption = (option: string, values: readonly string[]): string[] =>
  values.flatMap((value) => [option, value])

/**
 * Has the mail program of Linux open the draft, with its files. Null when it can't. Recipients, subject and body go
 * as a link: alone an address could be taken for an option, and the program reads "\\n" in a text as a new line.
 */
export const openByXdgEmail = async (
  { startProgram, clock }: Pick<EmailParts, 'startProgram' | 'clock'>,
  draft: EmailDraft,
): Promise<EmailDraftResult | null> => {
  const args = [
    '--utf8',
    ...withOption('--cc', draft.cc),
    ...withOption('--bcc', draft.bcc),
    ...withOption('--attach', draft.attachments),
    buildMailtoUrl({ ...draft, cc: [], bcc: [] }),
  ]
  const problem = await new Promise<string | null>((settle) => {
    const forget = clock.after(LIMIT_MS, () => settle(null))
    startProgram('xdg-email', args, {
      onOutput: () => undefined,
      onEnd: ({ code, errors }) => {
        forget()
        settle(code === 0 ? null : `${code}: ${errors.trim()}`)
      },
    })
  })
  if (problem !== null) {
    logger.info(`xdg-email exited with ${problem}`)
    return null
  }
  return {
    success: true,
    channel: 'xdg-email',
    ...(draft.attachments.length > 0 && { attachmentDelivery: 'handed-off' }),
  }
}
