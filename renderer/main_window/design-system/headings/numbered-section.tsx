import type { ComponentProps, ReactNode } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { Icon } from '../icons/index.ts'
import { LightSmall, TitleSmall } from '../type/index.ts'
import { HeaderChildWrap, HeaderTextWrap, HeadingDescription } from './header-containers.ts'

const Header = styled.div<{ $small: boolean; $sticky: boolean }>`
  display: flex;
  align-items: flex-start;
  gap: 1rem;
  margin-top: ${({ $small }) => ($small ? '1rem' : '2rem')};
  padding-bottom: 0.5rem;
  border-bottom: 1px solid ${({ theme }) => theme.color.border};
  ${({ theme, $sticky }) =>
    $sticky &&
    css`
      position: sticky;
      z-index: 10;
      top: 1rem;
      background: ${theme.color.background};
    `}
`

const Disc = styled(TitleSmall).attrs({ as: 'span' })`
  display: inline-flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: center;
  width: 2rem;
  height: 2rem;
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.text};
  color: ${({ theme }) => theme.color.background};
`

/** It gives way to what stands at the end, whose words stay on one line. */
const Texts = styled(HeaderTextWrap)`
  flex: 1 1 0;
  align-self: center;
  min-width: 0;
`

const TitleRow = styled.div<{ $hasDisc: boolean }>`
  display: flex;
  align-items: center;
  gap: 0.5rem;
  /* The disc stands beside the title, also where more follows below. */
  ${({ $hasDisc }) => $hasDisc && 'min-height: 2rem;'}
`

interface NumberedSectionProps extends Omit<ComponentProps<'div'>, 'title' | 'prefix'> {
  title?: ReactNode
  as?: 'h1' | 'h2' | 'h3' | 'h4' | 'h5' | 'h6'
  variant?: 'default' | 'small'
  /** Shown in a disc. */
  number?: number
  /** The step is done: a check takes the number's place, and the heading steps back. */
  complete?: boolean
  /** Only for the default variant. */
  description?: ReactNode
  prefixElement?: ReactNode
  /** Id of the heading, so that a page can scroll to it. */
  scrollId?: string
  /** -1 lets a page move the focus to the heading. */
  tabIndex?: number
  $sticky?: boolean
}

/** The heading of a section, with a number where sections are steps. Its children stand at the end. */
const NumberedSection = ({
  title = '',
  as = 'h2',
  complete = false,
  variant = 'default',
  number,
  description,
  prefixElement,
  scrollId,
  tabIndex,
  $sticky = false,
  children,
  ...rest
}: NumberedSectionProps) => {
  const isSmall = complete || variant === 'small'
  const hasDisc = complete || number !== undefined
  const Heading = isSmall ? LightSmall : TitleSmall
  return (
    <Header {...rest} $small={isSmall} $sticky={$sticky}>
      {hasDisc && <Disc>{complete ? <Icon name="check" size={1.25} weight="bold" /> : number}</Disc>}
      <Texts>
        <TitleRow $hasDisc={hasDisc}>
          {prefixElement}
          <Heading as={as} id={scrollId} tabIndex={tabIndex}>
            {title}
          </Heading>
        </TitleRow>
        {!isSmall && description && <HeadingDescription>{description}</HeadingDescription>}
      </Texts>
      {children && <HeaderChildWrap>{children}</HeaderChildWrap>}
    </Header>
  )
}
export default NumberedSection
