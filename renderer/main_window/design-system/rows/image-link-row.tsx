import { useTheme } from 'styled-components'
import type { DeviceTypeListing } from '#shared/devices'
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
      href={externalLink || `#/devices/new/${deviceTypeId}`}
    />
  )
}
