import { type ComponentProps, useState } from 'react'
import type { IconName } from '#shared/theme'
import { Icon } from './icon.tsx'

interface PictureOrIconProps extends Omit<ComponentProps<typeof Icon>, 'name'> {
  name?: IconName
  /** Address of the picture. */
  src?: string
  alt?: string
}

/** A picture from elsewhere, and an icon as long as there is none that loads. */
export const PictureOrIcon = ({ src, alt = '', name, ...icon }: PictureOrIconProps) => {
  const [failed, setFailed] = useState<string>()
  return src && src !== failed ? (
    <img src={src} alt={alt} loading="lazy" onError={() => setFailed(src)} />
  ) : (
    name && <Icon {...icon} name={name} />
  )
}
