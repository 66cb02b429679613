import { type ReactNode, useId } from 'react'
import { styled } from 'styled-components'
import type { IconName } from '../icons/index.ts'
import { LabelMedium, LightSmall, TextSize90, TextSize100 } from '../type/index.ts'
import { RowLink, type RowLinkProps } from './row-link.tsx'
import { RowChildrenContainer, RowContent, RowEndIcon, RowStartIcon, RowWrapper } from './row-pieces.ts'
import { TaggedTitle } from './tagged-title.tsx'

const Title = styled(LabelMedium)<{ $small: boolean }>`
  ${({ $small }) => ($small ? TextSize90 : TextSize100)}
`

interface ActionRowProps extends RowLinkProps {
  title: string
  description?: ReactNode
  startIcon?: IconName
  /** Stands between the start icon and the texts. */
  startComponent?: ReactNode
  /** None when empty. */
  endIcon?: IconName | ''
  /** Of both icons, in pixels. */
  iconSize?: number
  /** Stands before the title. */
  tagNode?: ReactNode
  /** Stand below the description. */
  children?: ReactNode
  borderless?: boolean
  variant?: 'default' | 'small'
}

/** A row of a list that is one link or one button. */
export const ActionRow = ({
  title,
  description,
  startIcon,
  startComponent,
  endIcon = 'forward',
  iconSize = 42,
  tagNode,
  children,
  borderless,
  variant = 'default',
  ...rest
}: ActionRowProps) => {
  if (rest.href === undefined && !rest.onClick)
    throw new Error('ActionRow requires either an href or onClick prop')
  const id = useId()
  const [titleId, descriptionId] = [`${id}-title`, `${id}-description`]

  return (
    <RowWrapper borderless={borderless}>
      <RowLink aria-labelledby={titleId} aria-describedby={description ? descriptionId : undefined} {...rest}>
        {startIcon && <RowStartIcon name={startIcon} size={iconSize} />}
        {startComponent}
        <RowContent>
          <Title id={titleId} $small={variant === 'small'}>
            <TaggedTitle tagNode={tagNode} title={title} />
          </Title>
          {description && (
            <LightSmall as="span" id={descriptionId}>
              {description}
            </LightSmall>
          )}
          {children && <RowChildrenContainer as="span">{children}</RowChildrenContainer>}
        </RowContent>
        {endIcon && <RowEndIcon name={endIcon} size={iconSize} />}
      </RowLink>
    </RowWrapper>
  )
}
