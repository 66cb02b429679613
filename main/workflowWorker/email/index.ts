/** The assistant's letters, which people look at and send themselves. */
export { describeEmailDraft } from './describe-draft.ts'
export { draftEmail } from './draft-email.ts'
export { draftingActs, letterInput, readLetter } from './letter.ts'
export { writeEmailSubject } from './write-subject.ts'
