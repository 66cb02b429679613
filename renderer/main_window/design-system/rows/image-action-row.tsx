import { type ReactNode, useId } from 'react'
import { styled } from 'styled-components'
import { isWebAddress } from '#shared/lib'
import type { IconName } from '../icons/index.ts'
import { CircularProgress } from '../kit/circular-progress.tsx'
import { LabelLarge, LightXSmall } from '../type/index.ts'
import { RowLink, type RowLinkProps } from './row-link.tsx'
import { RowChildrenContainer, RowContent, RowEndIcon, RowWrapper } from './row-pieces.ts'

const Picture = styled.img`
  align-self: center;
  width: 25%;
  max-width: 6.25rem;
  margin-inline-end: 1rem;
  object-fit: contain;
`

interface ImageActionRowProps extends RowLinkProps {
  title: string
  description?: ReactNode
  imageSrc?: string
  endIcon?: IconName | ''
  /** Of the end icon, in pixels. */
  iconSize?: number
  /** Stands before the title. */
  tagNode?: ReactNode
  children?: ReactNode
}

/** A row with a picture. Until it is known what the row does, it shows that it is waiting. */
export const ImageActionRow = ({
  title,
  description,
  imageSrc,
  endIcon = 'forward',
  iconSize = 16,
  tagNode,
  children,
  ...rest
}: ImageActionRowProps) => {
  const id = useId()
  if (rest.href === undefined && !rest.onClick) return <CircularProgress />
  const [titleId, descriptionId] = [`${id}-title`, `${id}-description`]
  const icon = rest.href !== undefined && isWebAddress(rest.href) ? 'externalLink' : endIcon
  return (
    <RowWrapper>
      <RowLink aria-labelledby={titleId} aria-describedby={description ? descriptionId : undefined} {...rest}>
        {imageSrc && <Picture src={imageSrc} alt="" />}
        <RowContent>
          <LabelLarge id={titleId}>
            {tagNode} {title}
          </LabelLarge>
          {description && (
            <LightXSmall as="span" id={descriptionId}>
              {description}
            </LightXSmall>
          )}
          {children && <RowChildrenContainer as="span">{children}</RowChildrenContainer>}
        </RowContent>
        {icon && <RowEndIcon name={icon} size={iconSize} />}
      </RowLink>
    </RowWrapper>
  )
}
