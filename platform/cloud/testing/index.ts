export { findInvitation, joinOrganization, makeOrganization, setOrganizationRules } from './organization.ts'
export { type Person, signUp } from './person.ts'
