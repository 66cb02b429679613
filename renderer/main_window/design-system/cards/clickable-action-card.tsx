import type { MouseEventHandler, ReactNode } from 'react'
import { css, styled } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'
import { ButtonRow } from './card-styles.ts'
import { MediaCard, type MediaCardProps } from './media-card.tsx'

const actionsShown = css`
  opacity: 1;
  pointer-events: auto;
`

const Card = styled(MediaCard)<{ $alwaysShowActions: boolean }>`
  cursor: pointer;

  &:hover {
    background: ${({ theme }) => theme.color.cardHover};
  }

  /* What can be pressed for itself lies above the cover. */
  .card-own-content {
    position: relative;
    z-index: 1;
    width: fit-content;
  }

  .card-aligned-action-row {
    position: relative;
    z-index: 1;
    margin-top: 0.5rem;

    @media (hover: hover) {
      ${({ $alwaysShowActions }) => !$alwaysShowActions && 'opacity: 0; pointer-events: none;'}
    }

    @media (prefers-reduced-motion: no-preference) {
      transition: opacity 0.15s ease-in-out;
    }
  }

  &:hover .card-aligned-action-row,
  &:focus-within .card-aligned-action-row {
    ${actionsShown}
  }
`

const cover = css`
  position: absolute;
  inset: 0;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.md};
  background: none;
  cursor: pointer;
  ${MixinFocusVisible}

  /* Otherwise whoever came here by keyboard would press the card in the place of its buttons. */
  &:focus-visible {
    z-index: 0;
  }
`

const ButtonCover = styled.button`
  ${cover}
`

const LinkCover = styled.a`
  ${cover}
`

interface ClickableActionCardProps extends Omit<MediaCardProps, 'onClick'> {
  onClick?: MouseEventHandler<HTMLElement>
  /** Makes the card a link. */
  href?: string
  target?: string
  /** The card's name for screen readers, when its title doesn't say what a press does. */
  actionLabel?: string
  /** The id of what is pressed, by which a press by name knows cards that do the same. */
  pressId?: string
  /** Further buttons, which show when the card is pointed at or holds the focus. */
  actions?: ReactNode
  alwaysShowActions?: boolean
}

/** An entry of a catalogue that opens wherever it is pressed. */
export const ClickableActionCard = ({
  onClick,
  href,
  target,
  actionLabel,
  pressId,
  actions,
  alwaysShowActions = false,
  children,
  ...card
}: ClickableActionCardProps) => {
  // The cover lies over the text, so it is the cover that shows the whole of it.
  const shared = { id: pressId, onClick, 'aria-label': actionLabel ?? card.title, title: card.description }
  return (
    <Card {...card} $alwaysShowActions={alwaysShowActions}>
      {href === undefined ? (
        <ButtonCover type="button" {...shared} />
      ) : (
        <LinkCover href={href} target={target} {...shared} />
      )}
      {children && <div className="card-own-content">{children}</div>}
      {actions && (
        // Each card has the same buttons: whoever can't see it hears whose they are.
        <ButtonRow role="group" aria-label={card.title} className="card-aligned-action-row">
          {actions}
        </ButtonRow>
      )}
    </Card>
  )
}
