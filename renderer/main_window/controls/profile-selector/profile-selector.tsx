import type { ComponentProps } from 'react'
import { useTranslation } from 'react-i18next'
import { useDeviceStore } from '#renderer/controls/devices'
import { chooseProfile } from '#renderer/controls/profile-switching'
import { useProfilesStore } from '#renderer/controls/profiles'
import { SearchAutocomplete } from '#renderer/design-system/search'
import { PROFILE_SWAP_ID } from '#renderer/navigation'
import { useCurrentUserStore } from '#renderer/session'
import type { UserDeviceProfile } from '#shared/devices'
import { DefaultVoiceLocale } from '#shared/localization'
import { useShownProfile } from './use-shown-profile.ts'

type FieldProps = Omit<ComponentProps<typeof SearchAutocomplete>, 'searchHaystack' | 'value' | 'onChange'>

interface ProfileSelectorProps extends FieldProps {
  deviceId: string
  /** In the place of having the device run it. */
  onProfileSelect?(deviceId: string, profile: UserDeviceProfile): unknown
}

const indicatorOf = ({ name, isPublic }: UserDeviceProfile) =>
  useProfilesStore.getState().getIndicatorName(name, isPublic)

/** The app controls that a device runs, found by typing. */
export const ProfileSelector = ({
  deviceId,
  fullWidth = true,
  disabled = false,
  onProfileSelect = chooseProfile,
  ...rest
}: ProfileSelectorProps) => {
  const { t } = useTranslation()
  const device = useDeviceStore((state) => state.devices.find(({ id }) => id === deviceId))
  const allProfiles = useProfilesStore((state) => state.allProfiles)
  const locale = useCurrentUserStore(
    (state) => state.userLocalePreferences?.defaultVoiceLocale ?? DefaultVoiceLocale,
  )
  const shown = useShownProfile(device)
  if (!device) return null

  const { isAutoProfileSwitchingDisabled } = useDeviceStore.getState()
  const find = (text: string) =>
    useProfilesStore
      .getState()
      .filterProfiles(text, device.platform ?? 'generic', locale)
      .map(indicatorOf)

  const choose = (name: string | null) => {
    const profile = allProfiles.find((other) => indicatorOf(other) === name)
    if (profile?.id) onProfileSelect(deviceId, profile)
  }
  return (
    <SearchAutocomplete
      id={PROFILE_SWAP_ID}
      inputLabel={t('common:profileOptions.current')}
      placeholder={t(
        `common:profileOptions.none.${isAutoProfileSwitchingDisabled() ? 'manual' : 'automatic'}`,
      )}
      noOptionsText={t('common:profileOptions.notFound')}
      {...rest}
      fullWidth={fullWidth}
      disabled={disabled || allProfiles.length === 0}
      freeSolo={false}
      includeInputInList={false}
      searchHaystack={find('')}
      customFilterOptions={(_, { inputValue }) => find(inputValue)}
      value={shown && indicatorOf(shown)}
      onChange={choose}
    />
  )
}
