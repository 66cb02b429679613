import { useTranslation } from 'react-i18next'
import { styled } from 'styled-components'
import { useDeviceStore, usePanelRedirect } from '#renderer/controls/devices'
import { Button } from '#renderer/design-system/buttons'
import { BannerCard } from '#renderer/design-system/notices'
import { LightSmall } from '#renderer/design-system/type'
import { getRoute, panelRoute } from '#renderer/navigation'
import { getDeviceTypeApplication } from '#shared/devices'
import { useDeviceSettingsLink } from './use-device-settings-link.ts'
import { useIsControlled } from './use-is-controlled.ts'

const Offer = styled.div`
  display: flex;
  flex-direction: column;
  align-items: center;
  gap: 0.75rem;
  padding: 0.5rem;
  text-align: center;
  text-wrap: pretty;
`

const Choices = styled.div`
  display: flex;
  flex-wrap: wrap;
  justify-content: center;
  gap: 0.5rem;
`

interface DeviceControlButtonProps {
  /** Inside a device's card, or a banner of its own. */
  variant: 'innerContent' | 'banner'
  deviceId: string
  isConnected: boolean
  /** Called when the button is pressed and goes; who shows it knows where the focus belongs then. */
  onControl?(): void
}

/** Offers to control a device that is there, as long as another one is controlled. */
export const DeviceControlButton = ({
  variant,
  deviceId,
  isConnected,
  onControl,
}: DeviceControlButtonProps) => {
  const { t } = useTranslation()
  const { redirectToPanel } = usePanelRedirect()
  const openSettings = useDeviceSettingsLink()
  const device = useDeviceStore((state) => state.getLocalDevice(deviceId))
  const isControlled = useIsControlled(deviceId)
  if (!device || isControlled || !isConnected) return null

  const name = useDeviceStore.getState().getDeviceName(deviceId)
  const title = name ? t('common:device.control.title', { name }) : t('common:device.control.nameless')
  const description = t(`common:device.control.description.${getDeviceTypeApplication(device)}`)
  const control = () => {
    onControl?.()
    redirectToPanel(deviceId, getRoute(panelRoute(deviceId)), 'panel')
  }
  if (variant === 'banner')
    return (
      <BannerCard color="accent" title={title} subtitle={description}>
        <Button $size="small" startIcon="sync" iconSize={1} onClick={control}>
          {t('common:control')}
        </Button>
      </BannerCard>
    )
  return (
    <Offer>
      <LightSmall>{description}</LightSmall>
      <Choices>
        <Button $size="small" startIcon="sync" iconSize={1} onClick={control}>
          {title}
        </Button>
        <Button $size="small" $color="secondary" onClick={() => openSettings(deviceId)}>
          {t('common:settings.title')}
        </Button>
      </Choices>
    </Offer>
  )
}
