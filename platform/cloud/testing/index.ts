export { findInvitation, makeOrganization } from './organization.ts'
export { type Person, signUp } from './person.ts'
