/** What the assistant asks the person in the middle of a run. */
export { requestUserInput } from './request-user-input.ts'
