import type { ReactNode } from 'react'
import { styled } from 'styled-components'
import { ActionCard, ExpanderTitle } from '#renderer/design-system/cards'
import { Icon } from '#renderer/design-system/icons'

/** Drawn only near the visible area: there are more than a hundred keys. */
const Place = styled.div`
  margin: -0.25rem;
  padding: 0.25rem;
  content-visibility: auto;
  contain-intrinsic-height: auto 4.5rem;

  /* Names stand under names. */
  ${ExpanderTitle} {
    order: -1;
    font-size: 1rem;
    font-weight: 500;
    text-align: start;
  }
`

const Arrow = styled(Icon)`
  align-self: center;
  margin-inline-start: 0.625rem;
  color: ${({ theme }) => theme.color.textBodyLight};

  [aria-expanded='true'] & {
    rotate: 180deg;
  }
`

interface SectionCardProps {
  id?: string
  title: string
  startExpanded?: boolean
  /** Seen at its end also while it is closed. */
  summary?: ReactNode
  children: ReactNode
}

/** One entry of a profile's section; a press opens it. */
export const SectionCard = ({ summary, ...rest }: SectionCardProps) => (
  <Place>
    <ActionCard
      {...rest}
      rightComponent={() => (
        <>
          {summary}
          <Arrow name="expandArrow" size={16} />
        </>
      )}
    />
  </Place>
)
