/** What the assistant did for a person, as it is kept and shown. */
export * from './records.ts'
export { sessionTitleOf } from './session-title.ts'
