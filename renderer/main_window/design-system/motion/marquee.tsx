import type { ReactNode } from 'react'
import { keyframes, styled } from 'styled-components'
import { Icon, type IconName } from '../icons/index.ts'
import { BodyMedium } from '../type/index.ts'

const pass = keyframes`
  to { transform: translateX(calc(-100% - var(--gap))); }
`

const Strip = styled.div`
  display: flex;
  gap: var(--gap);
  width: 100%;
  overflow: hidden;
  mask-image: linear-gradient(to right, transparent, #000 5rem calc(100% - 5rem), transparent);

  /* Nothing moves, so all of it must be seen at once. */
  @media (prefers-reduced-motion: reduce) {
    mask-image: none;
  }
`

const Items = styled.ul`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  justify-content: space-around;
  gap: var(--gap);
  min-width: 100%;
  margin: 0;
  padding: 0;
  list-style: none;
  animation: ${pass} linear infinite;

  ${Strip}:hover & {
    animation-play-state: paused;
  }

  @media (prefers-reduced-motion: reduce) {
    flex-flow: row wrap;
    flex-shrink: 1;
    justify-content: center;
    animation: none;

    &[aria-hidden] {
      display: none;
    }
  }
`

const Item = styled.span<{ $column: boolean }>`
  display: flex;
  flex-direction: ${({ $column }) => ($column ? 'column' : 'row')};
  align-items: center;
  gap: ${({ $column }) => ($column ? '0.25rem' : '0.5rem')};
  text-align: ${({ $column }) => ($column ? 'center' : 'left')};
`

const Text = styled(BodyMedium).attrs({ as: 'span' })`
  font-weight: 500;
  white-space: nowrap;
`

interface MarqueeItem {
  id: string
  /** Shown as it is, in the place of icon and text. */
  component?: ReactNode
  icon?: IconName
  text?: string
}

interface MarqueeProps {
  items: readonly MarqueeItem[]
  speed?: number
  direction?: 'left' | 'right'
  /** In pixels. */
  gap?: number
  layout?: 'row' | 'column'
}

/** A strip of items without an end. It only shows them: half of what passes by is a copy. */
export const Marquee = ({ items, speed = 2, direction = 'left', gap = 32, layout = 'row' }: MarqueeProps) => (
  <Strip style={{ '--gap': `${gap}px` }}>
    {[false, true].map((isCopy) => (
      <Items
        key={String(isCopy)}
        {...(isCopy && { 'aria-hidden': true, inert: true })}
        style={{
          animationDuration: `${800 / speed}s`,
          animationDirection: direction === 'right' ? 'reverse' : undefined,
        }}
      >
        {items.map(({ id, component, icon, text }) => (
          <li key={id}>
            {component ?? (
              <Item $column={layout === 'column'}>
                {icon && <Icon name={icon} size={1.25} />}
                {text && <Text>{text}</Text>}
              </Item>
            )}
          </li>
        ))}
      </Items>
    ))}
  </Strip>
)
