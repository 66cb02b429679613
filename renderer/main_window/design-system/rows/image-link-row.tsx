import { useTheme } from 'styled-components'
import type { DeviceTypeListing } from '#shared/devices'
import { isWebAddress } from '#shared/lib'
import { ImageActionRow } from './image-action-row.tsx'

type Shown = 'title' | 'shortDescription' | 'iconUrl' | 'darkModeIconUrl' | 'externalLink' | 'deviceTypeId'

/** A type of device, leading to the page that adds one. */
export const ImageLinkRow = ({ deviceType }: { deviceType: Pick<DeviceTypeListing, Shown> }) => {
  const { title, shortDescription, iconUrl, darkModeIconUrl, externalLink, deviceTypeId } = deviceType
  const isDark = useTheme().mode === 'dark'
  return (
    <ImageActionRow
      title={title}
      description={shortDescription}
      imageSrc={(isDark && darkModeIconUrl) || iconUrl || undefined}
      // Whoever offers the type wrote the link, and it may be of any kind.
      href={
        externalLink && isWebAddress(externalLink)
          ? externalLink
          : `#/devices/new/${encodeURIComponent(deviceTypeId)}`
      }
    />
  )
}
