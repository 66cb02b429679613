import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { css, styled, useTheme } from 'styled-components'
import { borderRadius } from '#shared/theme'
import { MixinFocusVisible } from '../base/mixins.ts'
import { Button } from '../buttons/index.ts'
import { Icon, type IconName } from '../icons/index.ts'
import { TextSize70, TextSize80 } from '../type/index.ts'

const Main = styled(Button)<{ $isGlobal: boolean; $hasStar: boolean; $hasIcon: boolean }>`
  align-items: ${({ $hasIcon }) => ($hasIcon ? 'flex-start' : 'center')};
  justify-content: flex-start;
  width: 100%;
  height: 100%;
  min-height: 3.25rem;
  border-color: transparent;
  ${TextSize80}
  line-height: 1.5;
  text-align: start;
  ${({ $hasStar }) => $hasStar && 'padding-inline-end: 2.5rem;'}

  .panel-action-label {
    color: ${({ theme }) => theme.color.textBody};
    font-weight: 400;
  }

  /* What is said stands out, and first, in the quotation marks of the language. */
  .command-label {
    color: ${({ theme }) => theme.color.text};
    font-size: 0.875rem;
    font-weight: 600;
    quotes: auto;

    &::before {
      content: open-quote / '';
    }

    &::after {
      content: close-quote / '';
    }
  }

  &:hover :is(.action-icon, .panel-action-label, .command-label) {
    color: inherit !important;
  }

  ${({ $isGlobal, theme: { banner } }) =>
    $isGlobal &&
    css`
      border-color: ${banner.accent.border};
      background: ${banner.accent.background};
      color: ${banner.accent.text};

      &:hover {
        border-color: ${banner.accent.border};
        background: ${banner.accent.border};
        color: ${banner.accent.text};
      }
    `}
`

/** As high as the first line of text, so that the icon stands in its middle. */
const FirstLine = styled.span`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  height: 1.5em;
`

const Texts = styled.span`
  display: flex;
  flex-direction: column;
  min-width: 0;

  overflow-wrap: anywhere;

  .command-label + .panel-action-label {
    ${TextSize70}
  }
`

const Star = styled.button`
  position: absolute;
  inset-block-start: calc(0.625rem + 1px + (0.8rem * 1.5 - 1.75rem) / 2);
  inset-inline-end: 0.5rem;
  display: grid;
  place-items: center;
  width: 1.75rem;
  min-width: 24px;
  height: 1.75rem;
  min-height: 24px;
  padding: 0;
  border: 0;
  border-radius: ${borderRadius.round};
  background: none;
  color: ${({ theme }) => theme.button.secondary.text};
  cursor: pointer;
  ${MixinFocusVisible}

  /* Small to the eye, 40 px to the pointer. */
  &::after {
    position: absolute;
    inset: -0.375rem;
    content: '';
  }

  &[aria-pressed='true'] {
    color: ${({ theme }) => theme.color.accent};
  }

  & > * {
    grid-area: 1 / 1;
  }

  /* The glyph of the state shows; under the pointer, the one that a press would bring. */
  &:not(:hover) > [data-state='other'],
  &:hover > [data-state='current'] {
    visibility: hidden;
  }

  &:hover,
  &:focus-visible {
    background: ${({ theme }) => theme.button.secondary.hoverBackground} !important;
    color: ${({ theme }) => theme.button.secondary.hoverText};
  }
`

const Action = styled.div`
  position: relative;
  width: 100%;
  min-width: 0;

  &:hover .favorite-button {
    color: ${({ theme }) => theme.button.secondary.hoverText};
  }

  .favorite-button[aria-pressed='false'] {
    opacity: 0;
    pointer-events: none;

    @media (prefers-reduced-motion: no-preference) {
      transition: opacity 0.1s ease-out;
    }
  }

  /* Never by the star's own hover, or showing it could make it go again. */
  &:is(:hover, :focus-within) .favorite-button {
    opacity: 1;
    pointer-events: auto;
  }
`

interface NorvantaActionButtonProps {
  id: string
  label: string
  commands: readonly { commandType: string; command: string }[]
  onClick?(id: string, isByPointer: boolean): void
  /** Without it there is no star. */
  onFavoriteClick?(id: string): void
  /** When absent, an action with a hotkey counts as a favourite. */
  isFavorite?: boolean
  iconName?: IconName | ''
  iconColor?: string
  /** Works everywhere, and looks the part. */
  isGlobal?: boolean
}

/** An action of the panel with the words that call it, and a star to keep it at hand. */
export const NorvantaActionButton = ({
  id,
  label,
  commands,
  onClick,
  onFavoriteClick,
  isFavorite = commands.some(({ commandType }) => commandType === 'hotkey'),
  iconName = 'command',
  iconColor,
  isGlobal = false,
}: NorvantaActionButtonProps) => {
  const { t } = useTranslation()
  const { banner, button } = useTheme()
  const labelId = useId()
  const phrase = commands.find(({ commandType }) => commandType === 'voice')?.command
  // Many are called what one says, and nobody needs to read that twice.
  const hasName = label.toLowerCase() !== phrase?.toLowerCase()
  const color = iconColor ?? (isGlobal ? banner.accent.icon : button.secondary.hoverBackground)

  return (
    <Action>
      <Main
        data-step={id}
        $color="secondary"
        $isGlobal={isGlobal}
        $hasStar={onFavoriteClick !== undefined}
        $hasIcon={iconName !== ''}
        aria-labelledby={labelId}
        aria-describedby={phrase && hasName ? `${labelId}-phrase` : undefined}
        onClick={({ detail }) => onClick?.(id, detail > 0)}
      >
        {iconName && (
          <FirstLine>
            <Icon className="action-icon" name={iconName} color={color} />
          </FirstLine>
        )}
        <Texts>
          {phrase && (
            <span className="command-label" id={hasName ? `${labelId}-phrase` : labelId}>
              {phrase}
            </span>
          )}
          {hasName && (
            <span className="panel-action-label" id={labelId}>
              {label || '-'}
            </span>
          )}
        </Texts>
      </Main>
      {onFavoriteClick && (
        <Star
          type="button"
          className="favorite-button"
          aria-pressed={isFavorite}
          aria-label={t(isFavorite ? 'common:panel.favorites.remove' : 'common:panel.favorites.add', {
            label,
          })}
          onClick={() => onFavoriteClick(id)}
        >
          <Icon name="star" size={0.825} weight="bold" data-state={isFavorite ? 'other' : 'current'} />
          <Icon name="star" size={0.825} weight="fill" data-state={isFavorite ? 'current' : 'other'} />
        </Star>
      )}
    </Action>
  )
}
