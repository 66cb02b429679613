import { useEffect } from 'react'
import { Outlet, useNavigate, useParams } from 'react-router'
import { useOrganizationStore } from '#renderer/session'

/** Leads home whoever doesn't belong to the organization, also when that ends while they look at it. */
export const MembersOnly = () => {
  const navigate = useNavigate()
  const { organizationId } = useParams()
  const isMember = useOrganizationStore(({ memberships }) =>
    memberships.some((membership) => !organizationId || membership.organizationId === organizationId),
  )
  useEffect(() => {
    if (!isMember) void navigate('/', { replace: true })
  }, [isMember, navigate])
  return isMember && <Outlet />
}
