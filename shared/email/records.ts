/** An e-mail as it opens in the person's own program. They send it themselves, or they don't. */
export interface EmailDraft {
  readonly to: readonly string[]
  readonly cc: readonly string[]
  readonly bcc: readonly string[]
  readonly subject: string
  /** Plain text. */
  readonly body: string
  /** Absolute paths. */
  readonly attachments: readonly string[]
}

export interface EmailDraftRequest {
  readonly draft: EmailDraft
  /** By a link alone, which opens in every program but carries no files. The body is short enough by now. */
  readonly mailtoOnly?: boolean
}

/** "handed-off": the program was told of them. "manual": the person has to add them, and sees their folders. */
export type AttachmentDelivery = 'attached' | 'pasted' | 'handed-off' | 'manual'

export interface EmailDraftResult {
  /** A draft is open. */
  readonly success: boolean
  readonly channel?: 'mapi' | 'share-service' | 'xdg-email' | 'mailto'
  readonly attachmentDelivery?: AttachmentDelivery
  readonly unfilledFields?: readonly ('cc' | 'bcc')[]
  readonly code?: 'BODY_TOO_LONG_FOR_MAILTO'
  readonly error?: string
}
