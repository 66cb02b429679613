import { useTranslation } from 'react-i18next'
import { useAlertsStore } from '#renderer/alerts'
import { useDeviceStore } from '#renderer/controls/devices'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { chooseProfile } from '#renderer/controls/profile-switching'
import { Button } from '#renderer/design-system/buttons'
import { BannerCard } from '#renderer/design-system/notices'
import { MAIN_CONTENT_ID } from '#renderer/navigation'

/** Says that this computer runs other app controls, so that the phrases on this page do nothing, and offers these. */
export const UnusedBanner = () => {
  const { t } = useTranslation()
  const { id, originalProfile, isPreview } = useEditProfileStore()
  const computer = useDeviceStore(({ devices, virtualDeviceId }) =>
    devices.find((device) => device.id === virtualDeviceId),
  )
  if (!id || !originalProfile || isPreview || !computer || computer.currentProfile?.id === id) return null
  // They come with their program.
  const programs = originalProfile.configuration?.associatedPrograms ?? []
  if (computer.isAutoProfileSwitchingEnabled && programs.length > 0) return null

  const use = async () => {
    if (!(await chooseProfile(computer.id, originalProfile))) return
    useAlertsStore.getState().showSuccess(t('common:profile.unused.used', { name: originalProfile.name }))
    // The button has gone, and the Tab key would begin again at the window's top.
    document.getElementById(MAIN_CONTENT_ID)?.focus({ preventScroll: true })
  }
  return (
    <BannerCard
      role="status"
      icon="alert"
      title={t('common:profile.unused.title')}
      subtitle={t('common:profile.unused.description')}
    >
      <Button $size="small" onClick={use}>
        {t('common:profile.unused.use')}
      </Button>
    </BannerCard>
  )
}
