import { onRendererEvent } from '#renderer/messaging'
import { together } from '#shared/lib'
import type { AccountPiece } from '../account-piece.ts'
import type { SignOutStep } from '../sign-out-steps.ts'
import { useOrganizationStore } from './organization-store.ts'

export const organizationsData: AccountPiece = {
  name: 'organizations',
  fromCloud: () => useOrganizationStore.getState().initializeFromRemote(),
  fromStorage: () => useOrganizationStore.getState().initializeFromStorage(),
}

export const organizationsSignOut: SignOutStep = {
  name: 'organizations',
  forget: () => useOrganizationStore.getState().clearOrganizations(),
}

/** Keeps the memberships in step with what others change; the result ends it. */
export const followOrganizations = (): (() => void) => {
  const { takeMemberships, dropMemberships, takeOrganization } = useOrganizationStore.getState()
  return together(
    onRendererEvent('hub-memberships-updated', takeMemberships),
    onRendererEvent('hub-memberships-deleted', dropMemberships),
    onRendererEvent('hub-organization-updated', takeOrganization),
  )
}
