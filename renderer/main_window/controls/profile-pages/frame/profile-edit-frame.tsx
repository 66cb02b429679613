import type { ReactNode } from 'react'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { useFocusScroll } from '#renderer/design-system/hooks'
import { ToolbarPage } from '#renderer/design-system/page'
import { ProfileConflictIndicators, ProfileConflictIndicatorsId } from './profile-conflict-indicators.tsx'

interface ProfileEditFrameProps {
  children: ReactNode
  showProfileConflicts?: boolean
}

/** Around the pages of one profile. What keeps it from being saved comes into sight by itself. */
export const ProfileEditFrame = ({ children, showProfileConflicts = false }: ProfileEditFrameProps) => {
  const errors = useEditProfileStore((state) => state.profileConflictErrors)
  const warnings = useEditProfileStore((state) => state.profileConflictWarnings)
  useFocusScroll(ProfileConflictIndicatorsId, [errors, warnings], [errors.length, warnings.length])
  return (
    <ToolbarPage>
      {showProfileConflicts && <ProfileConflictIndicators />}
      {children}
    </ToolbarPage>
  )
}
