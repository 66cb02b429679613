import { editorRoute } from '#renderer/controls/profile-editor'
import { isOnlyCopied } from '#renderer/controls/profiles'
import { ActionRow } from '#renderer/design-system/rows'
import { interestIconOf } from '#renderer/interests'
import { getRoute } from '#renderer/navigation'
import type { UserDeviceProfile } from '#shared/devices'
import { useAddProfile } from './use-add-profile.ts'

interface ProfileListEntryProps {
  profile: UserDeviceProfile | undefined
  title: string
}

/** Opens a profile of one's own, and copies one that is offered to everybody. */
export const ProfileListEntry = ({ profile, title }: ProfileListEntryProps) => {
  const { handleAdd } = useAddProfile()
  if (!profile) return null
  const { id, description, interests, organizationId } = profile
  const isCopied = isOnlyCopied(profile)
  return (
    <ActionRow
      title={title}
      description={description}
      startIcon={interestIconOf(interests)}
      endIcon={isCopied ? 'plus' : 'forward'}
      iconSize={24}
      {...(isCopied
        ? { onClick: () => handleAdd(profile) }
        : { href: getRoute(editorRoute(id, organizationId ?? '')) })}
    />
  )
}
