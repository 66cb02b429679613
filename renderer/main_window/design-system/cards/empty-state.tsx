import type { ComponentProps, ElementType, ReactNode } from 'react'
import { styled } from 'styled-components'
import { borderRadius, type IconName } from '#shared/theme'
import { MixinAnimationFade } from '../base/mixins.ts'
import { Icon } from '../icons/index.ts'
import { BodyMedium, TitleMedium } from '../type/index.ts'

const Column = styled.div<{ $fullHeight: boolean }>`
  display: flex;
  flex-direction: column;
  flex-grow: 1;
  align-items: center;
  justify-content: center;
  gap: 10px;
  width: 100%;
  max-width: 600px;
  margin-inline: auto;
  padding: 1rem;
  text-align: center;
  text-wrap: pretty;
  ${({ $fullHeight }) => $fullHeight && 'height: 100%;'}

  @media (prefers-reduced-motion: no-preference) {
    ${MixinAnimationFade}
  }
`

const Picture = styled(Icon)`
  color: ${({ theme }) => theme.color.accent};
`

const Description = styled(BodyMedium)`
  color: ${({ theme }) => theme.color.textBody};
`

interface EmptyStateProps extends Omit<ComponentProps<'div'>, 'title'> {
  /** The heading's element; the page's first heading when the state fills the page, else the third. */
  as?: ElementType
  title?: ReactNode
  description?: ReactNode
  icon?: IconName
  iconSize?: number
  fullHeight?: boolean
}

/** Says what belongs here, where there is nothing yet. */
export const EmptyState = ({
  as,
  title,
  description,
  icon,
  iconSize = 100,
  fullHeight = false,
  children,
  ...rest
}: EmptyStateProps) => (
  <Column {...rest} $fullHeight={fullHeight}>
    {icon && <Picture name={icon} size={iconSize} />}
    {title && <TitleMedium as={as ?? (fullHeight ? 'h1' : 'h3')}>{title}</TitleMedium>}
    {typeof description === 'string' ? <Description>{description}</Description> : description}
    {children}
  </Column>
)

const AccentState = styled(EmptyState)`
  max-width: none;
  margin-block: 2rem;
  padding: 2rem 1.5rem;
  border-radius: ${borderRadius.md};
  background: ${({ theme }) => theme.color.accentCard};
`

/** The banner of a page. */
export const AccentPageBannerCard = ({ as, ...rest }: EmptyStateProps) => (
  <AccentState {...rest} forwardedAs={as} />
)
