import { type ComponentProps, useState } from 'react'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { Icon } from './icon.tsx'

interface PictureOrIconProps extends Omit<ComponentProps<typeof Icon>, 'name'> {
  name?: IconName
  /** Address of the picture. */
  src?: string
  alt?: string
}

/** The square in which such a picture stands in cards and lists. Its side is in rem. */
export const PictureFrame = styled.span<{ $size?: number }>`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: ${({ $size = 3 }) => $size}rem;
  height: ${({ $size = 3 }) => $size}rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.accentCard};
  color: ${({ theme }) => theme.color.accent};
  overflow: hidden;

  img {
    width: 100%;
    height: 100%;
    object-fit: cover;
  }
`

/** A picture from elsewhere, and an icon as long as there is none that loads. */
export const PictureOrIcon = ({ src, alt = '', name, ...icon }: PictureOrIconProps) => {
  const [failed, setFailed] = useState<string>()
  return src && src !== failed ? (
    <img src={src} alt={alt} loading="lazy" onError={() => setFailed(src)} />
  ) : (
    name && <Icon {...icon} name={name} />
  )
}
