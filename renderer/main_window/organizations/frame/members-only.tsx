import { useEffect, useLayoutEffect } from 'react'
import { Outlet, useNavigate, useParams } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { useOrganizationStore } from '#renderer/session'
import { i18n } from '#shared/localization'

/** Says when a membership ends. After a sign-out none is known, which is no end. */
const tellEnds = () =>
  useOrganizationStore.subscribe(({ memberships, isInitialized }, before) => {
    if (!isInitialized) return
    const ended = before.memberships.find(({ id }) => !memberships.some((one) => one.id === id))
    if (ended)
      useAlertsStore
        .getState()
        .showWarning(i18n.t('common:organization.member.ended', { name: ended.organization.name }))
  })

/** Leads home whoever doesn't belong to the organization, also when that ends while they look at it. */
export const MembersOnly = () => {
  const navigate = useNavigate()
  const { organizationId } = useParams()
  const isMember = useOrganizationStore(({ memberships }) =>
    memberships.some((membership) => !organizationId || membership.organizationId === organizationId),
  )
  // From the first moment in which the page is seen.
  useLayoutEffect(tellEnds, [])
  useEffect(() => {
    if (!isMember) void navigate('/', { replace: true })
  }, [isMember, navigate])
  return isMember && <Outlet />
}
