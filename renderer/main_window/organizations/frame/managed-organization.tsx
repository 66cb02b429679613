import { Outlet } from 'react-router'
import { ToolbarPage } from '#renderer/design-system/page'
import { useCurrentOrganization } from '#renderer/session'
import { OrgAccessDenied } from './org-access-denied.tsx'

/**
 * The pages of an organization that another one manages. The cloud tells about organizations only to whoever belongs
 * to them, so that is needed here, too.
 */
export const ManagedOrganization = () => {
  const { currentOrg } = useCurrentOrganization()
  return currentOrg ? (
    <Outlet />
  ) : (
    <ToolbarPage>
      <OrgAccessDenied />
    </ToolbarPage>
  )
}
