import { type EmailDraft, encodeForMailto, mailtoEncodedLength } from '#shared/email'
import { MAX_MAILTO_BODY_ENCODED_CHARS } from '#shared/limits'

/** Longer links are cut or refused by some programs. */
export const mailtoBodyFits = (body: string): boolean =>
  mailtoEncodedLength(body) <= MAX_MAILTO_BODY_ENCODED_CHARS

const listOf = (addresses: readonly string[]): string => addresses.map(encodeForMailto).join(',')

/** Everything in it is encoded, so that an address can't bring fields of its own. */
export const buildMailtoUrl = ({ to, cc, bcc, subject, body }: Omit<EmailDraft, 'attachments'>): string => {
  const fields = [
    ...(subject ? [`subject=${encodeForMailto(subject)}`] : []),
    `body=${encodeForMailto(body)}`,
    ...(cc.length > 0 ? [`cc=${listOf(cc)}`] : []),
    ...(bcc.length > 0 ? [`bcc=${listOf(bcc)}`] : []),
  ]
  return `mailto:${listOf(to)}?${fields.join('&')}`
}
