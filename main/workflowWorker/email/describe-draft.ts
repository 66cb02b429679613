import type { EmailDraft, EmailDraftResult } from '#shared/email'
import { fileNameFromPath } from '#shared/files'

const describeFiles = (
  attachments: readonly string[],
  delivery: EmailDraftResult['attachmentDelivery'],
): string => {
  const names = attachments.map(fileNameFromPath).join(', ')
  switch (delivery) {
    case 'attached':
      return `Attached: ${names}.`
    case 'pasted':
      return `Attached ${names} by pasting into the draft.`
    case 'handed-off':
      return `Passed ${names} to the mail app to attach.`
    case 'manual':
      return `The user's mail app can't receive attachments from another app, so the files were NOT attached; their folder was opened instead. Tell the user to drag these into the draft: ${attachments.join(', ')}.`
    default:
      return ''
  }
}

/** What the model hears, and what the person has to do themselves. */
export const describeEmailDraft = (
  draft: EmailDraft,
  { attachmentDelivery, unfilledFields = [] }: EmailDraftResult,
  isShortened: boolean,
): string => {
  const { to, subject, attachments } = draft
  const recipients = to.length > 0 ? ` to ${to.join(', ')}` : ''
  const missing = unfilledFields.map((field) => `${field.toUpperCase()} ${draft[field].join(', ')}`)
  return [
    `Email draft opened${recipients}${subject && `, subject "${subject}"`}.`,
    describeFiles(attachments, attachmentDelivery),
    missing.length > 0 &&
      `The mail app could not prefill CC/BCC, so tell the user to add: ${missing.join('; ')}.`,
    isShortened &&
      "The body was shortened to fit the user's mail app; tell the user this is a shortened version.",
  ]
    .filter(Boolean)
    .join(' ')
}
