/** Drafts of e-mails, opened in the person's own program. */
export { EmailDraftService } from './email-draft-service.ts'
export { startProgram } from './start-program.ts'
