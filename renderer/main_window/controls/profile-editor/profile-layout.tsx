import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { Outlet, useParams } from 'react-router'
import { useProfilesStore } from '#renderer/controls/profiles'
import { Button } from '#renderer/design-system/buttons'
import { PageWrapper } from '#renderer/design-system/headings'
import { EmptyContent } from '#renderer/design-system/lists'
import { ToolbarPage } from '#renderer/design-system/page'
import { useEditProfileStore } from './edit-profile-store.ts'
import { profileListRoute } from './editor-routes.ts'
import { NewerVersionDialog } from './newer-version-dialog.tsx'
import { useKeptEdits } from './use-kept-edits.ts'
import { useSyncEditProfileFromRoute } from './use-sync-edit-profile-from-route.ts'

/** Somebody deleted it, perhaps on another device, and an older way leads here. */
const MissingProfile = () => {
  const { t } = useTranslation()
  return (
    <ToolbarPage>
      <PageWrapper title={t('common:profile.title')} items={[]} />
      <EmptyContent role="alert">{t('common:profileOptions.notFound')}</EmptyContent>
      <Button to={profileListRoute()}>{t('common:profile.title')}</Button>
    </ToolbarPage>
  )
}

/** What the pages of one profile have in common. */
export const ProfileLayout = () => {
  useSyncEditProfileFromRoute()
  useKeptEdits()
  const { profileId, organizationId = null } = useParams()
  useEffect(() => useEditProfileStore.getState().setOrganizationId(organizationId), [organizationId])
  const isLoaded = useEditProfileStore((state) => state.isLoaded)
  const isUnknown = useProfilesStore(
    ({ isLoading, allProfiles }) =>
      !isLoading && allProfiles.length > 0 && !allProfiles.some(({ id }) => id === profileId),
  )
  return (
    <>
      {profileId && isUnknown && !isLoaded ? <MissingProfile /> : <Outlet />}
      <NewerVersionDialog />
    </>
  )
}
