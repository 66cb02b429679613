/**
 * E-mails that are written for people, who send them themselves.
 *
 * For others:
 * - `stripMarkdownForPlainText`: what a model wrote, as people write letters
 * - `encodeForMailto`: texts inside a mail link
 */

export { encodeForMailto, mailtoEncodedLength, splitEmailAddresses } from './addresses.ts'
export { encodeAtSignsInUrls, stripMarkdownForPlainText } from './plain-text.ts'
export type { AttachmentDelivery, EmailDraft, EmailDraftRequest, EmailDraftResult } from './records.ts'
