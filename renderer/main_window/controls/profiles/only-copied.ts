import { useOrganizationStore } from '#renderer/session'
import { hasRight } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'

/** What is everybody's, or an organization's that doesn't let the person change it: they change a copy of it. */
export const isOnlyCopied = ({ isPublic, organizationId }: UserDeviceProfile): boolean => {
  if (isPublic || !organizationId) return isPublic === true
  const { memberships } = useOrganizationStore.getState()
  const membership = memberships.find((one) => one.organizationId === organizationId)
  return !membership || !hasRight(membership, 'canEditOrganizationProfiles')
}
