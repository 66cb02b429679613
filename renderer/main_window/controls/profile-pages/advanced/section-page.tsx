import type { ReactNode } from 'react'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { PageWrapper } from '#renderer/design-system/headings'
import { ProfileEditFrame } from '../frame/profile-edit-frame.tsx'

interface SectionPageProps {
  title: string
  description?: string
  showProfileConflicts?: boolean
  children: ReactNode
}

/** One section of a profile on a page of its own. */
export const SectionPage = ({
  title,
  description,
  showProfileConflicts = true,
  children,
}: SectionPageProps) => {
  const isLoaded = useEditProfileStore((state) => state.isLoaded)
  if (!isLoaded) return null
  return (
    <ProfileEditFrame showProfileConflicts={showProfileConflicts}>
      <PageWrapper title={title} description={description} />
      {children}
    </ProfileEditFrame>
  )
}
