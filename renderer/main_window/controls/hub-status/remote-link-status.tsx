import { useTranslation } from 'react-i18next'
import { useParams } from 'react-router'
import { styled, useTheme } from 'styled-components'
import { useDeviceStore } from '#renderer/controls/devices'
import { Button } from '#renderer/design-system/buttons'
import { CircularProgress } from '#renderer/design-system/kit'
import { BannerCard } from '#renderer/design-system/notices'
import { useCurrentUserStore } from '#renderer/session'
import { linkStateOf } from './link-state.ts'
import { useReconnect } from './use-reconnect.ts'

/** Words and ring share one place, so that the button keeps its size. */
const Shared = styled.span`
  display: grid;
  place-items: center;

  & > * {
    grid-area: 1 / 1;
  }
`

const Words = styled.span<{ $isHidden: boolean }>`
  padding-inline: 0.25rem;
  visibility: ${({ $isHidden }) => ($isHidden ? 'hidden' : 'visible')};
`

const Ring = styled(CircularProgress)`
  width: 1.25rem;
  height: 1.25rem;
  color: inherit;
`

const ReconnectButton = () => {
  const { t } = useTranslation()
  const { isPending, reconnect } = useReconnect()
  return (
    <Button $size="small" disabled={isPending} onClick={reconnect}>
      <Shared>
        <Words $isHidden={isPending}>{t('common:signalR.action')}</Words>
        {isPending && <Ring label={t('common:signalR.action')} />}
      </Shared>
    </Button>
  )
}

const SwapButton = () => {
  const { t } = useTranslation()
  const ownId = useDeviceStore((state) => state.virtualDeviceId)
  return (
    <Button
      $size="small"
      $color="accent"
      startIcon="sync"
      href={`#/overlay/devices/${ownId}/panel`}
      disabled={!ownId}
    >
      {t('common:signalR.swap')}
    </Button>
  )
}

interface RemoteLinkStatusProps {
  borderless?: boolean
  /** Tells of the device that the route names, and not only of the hub. */
  deviceConnection?: boolean
}

/** Whether this computer is linked with the user's others, and what to do when it isn't. */
export const RemoteLinkStatus = ({ borderless, deviceConnection = false }: RemoteLinkStatusProps) => {
  const { t } = useTranslation()
  const { deviceId } = useParams()
  const { mode } = useTheme()
  const device = useDeviceStore((state) => state.devices.find(({ id }) => id === deviceId))
  const isHubConnected = useCurrentUserStore((state) => state.signalRConnected)
  const isRemoteControlDisabled = useCurrentUserStore(
    (state) => state.restrictions?.isRemoteControlDisabled ?? false,
  )
  const { icon, titleKey, subtitleKey, remedy } = linkStateOf({
    isHubConnected,
    isRemoteControlDisabled,
    isAboutDevice: deviceConnection,
    device,
    isDeviceNamed: deviceId !== undefined,
  })
  const warning = mode === 'light' ? 'accent' : 'info'
  return (
    <BannerCard
      borderless={borderless}
      icon={icon}
      color={icon === 'connectionStatusOn' ? 'default' : warning}
      title={t(titleKey, { name: device?.nameOverride || device?.device?.name || '---' })}
      subtitle={t(subtitleKey)}
    >
      {remedy === 'reconnect' && <ReconnectButton />}
      {remedy === 'swap' && <SwapButton />}
    </BannerCard>
  )
}
