import { Outlet } from 'react-router'
import { NewerVersionDialog } from './newer-version-dialog.tsx'
import { useSyncEditProfileFromRoute } from './use-sync-edit-profile-from-route.ts'

/** What the pages of one profile have in common. */
export const ProfileLayout = () => {
  useSyncEditProfileFromRoute()
  return (
    <>
      <Outlet />
      <NewerVersionDialog />
    </>
  )
}
