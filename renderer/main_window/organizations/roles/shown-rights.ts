import { type MemberRight, memberRights } from '#shared/cloud'

/** What people see of a role. Bills are managed elsewhere. */
export const shownRights: readonly MemberRight[] = memberRights.filter(
  (right) => right !== 'canManageBilling',
)
