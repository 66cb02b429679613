import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { useScrollToQueryParam } from '#renderer/design-system/hooks'
import { ProfileEditFrame } from '../frame/profile-edit-frame.tsx'
import { ProfileNameForm } from '../frame/profile-name-form.tsx'
import { UnusedBanner } from '../frame/unused-banner.tsx'
import { ProfileMacrosSection } from './profile-macros-section.tsx'

/** The first page of a profile: its name and its controls. */
export const EditProfilePage = () => {
  const isLoaded = useEditProfileStore((state) => state.isLoaded)
  useScrollToQueryParam()
  if (!isLoaded) return null
  return (
    <ProfileEditFrame showProfileConflicts>
      <ProfileNameForm />
      <UnusedBanner />
      <ProfileMacrosSection />
    </ProfileEditFrame>
  )
}
