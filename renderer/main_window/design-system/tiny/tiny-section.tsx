import type { ComponentProps, ReactNode } from 'react'
import { css, styled } from 'styled-components'
import { Icon, type IconName } from '../icons/index.ts'
import { LightXSmall, TextSize80, TitleXSmall } from '../type/index.ts'

const Header = styled.div<{ $rail: boolean }>`
  display: flex;
  flex-wrap: wrap;
  align-items: center;
  justify-content: space-between;
  gap: 0.5rem;
  margin: 1rem 0 0.25rem;
  ${({ $rail, theme }) =>
    $rail &&
    css`
      padding-bottom: 0.25rem;
      border-bottom: 1px solid ${theme.color.cardHover};
    `}
`

/** Keeps the end of the row for the actions, unless there is too little room for both. */
const TitleBlock = styled.div`
  display: flex;
  flex: 1 1 12rem;
  align-items: center;
  gap: 0.75rem;
  min-width: 0;
`

const Texts = styled.div`
  min-width: 0;
`

const TitleRow = styled.div`
  display: flex;
  align-items: center;
  gap: 0.25rem;
`

const Title = styled(TitleXSmall)<{ $small: boolean }>`
  ${({ $small }) =>
    $small &&
    css`
      ${TextSize80}
      font-weight: 700;
      letter-spacing: 0.04em;
      text-transform: uppercase;
    `}
`

const Description = styled(LightXSmall)`
  font-size: 0.8125rem;
  text-wrap: pretty;
`

interface TinySectionProps extends Omit<ComponentProps<'div'>, 'title'> {
  title: string
  as?: 'h2' | 'h3' | 'h4' | 'h5' | 'h6' | 'p'
  size?: 'small' | 'medium'
  description?: ReactNode
  icon?: IconName
  /** In a column of its own, so that title and description share one edge. */
  prefixElement?: ReactNode
  /** A line under the header. */
  rail?: boolean
}

/** The header of a small section, with its actions or a count at the end. */
export const TinySection = ({
  title,
  as = 'h3',
  size = 'medium',
  description,
  icon,
  prefixElement,
  rail = false,
  children,
  ...rest
}: TinySectionProps) => (
  <Header {...rest} $rail={rail}>
    <TitleBlock>
      {prefixElement}
      <Texts>
        <TitleRow>
          {icon && <Icon name={icon} size={16} />}
          <Title as={as} $small={size === 'small'}>
            {title}
          </Title>
        </TitleRow>
        {description && <Description>{description}</Description>}
      </Texts>
    </TitleBlock>
    {children}
  </Header>
)
