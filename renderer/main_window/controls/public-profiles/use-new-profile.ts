import { useNavigate } from 'react-router'
import { editorRoute, useEditProfileStore } from '#renderer/controls/profile-editor'

/** Opens the editor with app controls that follow no others. */
export const useNewProfile = (): (() => void) => {
  const navigate = useNavigate()
  return () => {
    const { defaultLocale, setDefaultProfile, resetPreviewStatus } = useEditProfileStore.getState()
    setDefaultProfile(defaultLocale)
    resetPreviewStatus()
    void navigate(editorRoute(null))
  }
}
