/** E-mails that are written for people, who send them themselves. */
export { encodeForMailto, mailtoEncodedLength, splitEmailAddresses } from './addresses.ts'
export { encodeAtSignsInUrls, stripMarkdownForPlainText } from './plain-text.ts'
export type { AttachmentDelivery, EmailDraft, EmailDraftRequest, EmailDraftResult } from './records.ts'
