import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { useAlertsStore } from '#renderer/alerts'
import { editorRoute, useEditProfileStore } from '#renderer/controls/profile-editor'
import type { UserDeviceProfile } from '#shared/devices'

/** Starts a profile of one's own as a copy of another one. Nothing is saved yet. */
export const useAddProfile = () => {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const handleAdd = (profile: UserDeviceProfile | null | undefined): void => {
    if (!profile) {
      useAlertsStore.getState().showError(t('common:profile.error.load'))
      return
    }
    const { getClonedProfile, updateProfileState, resetPreviewStatus } = useEditProfileStore.getState()
    updateProfileState(getClonedProfile(profile, profile.id))
    resetPreviewStatus()
    void navigate(editorRoute(null))
  }
  return { handleAdd }
}
