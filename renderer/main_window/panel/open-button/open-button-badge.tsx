import { css, keyframes, styled } from 'styled-components'
import { Icon } from '#renderer/design-system/icons'
import { selectHoldDictationFinishingPhase, useVoiceCommandsStore } from '#renderer/speech'
import { useIsRunWaiting } from '#renderer/workflow/thread'
import type { PanelPosition } from '#shared/settings'
import { borderRadius, type IconName } from '#shared/theme'

const pulse = keyframes`
  50% {
    transform: scale(1.1);
    box-shadow: 0 0 0 0.25rem var(--halo);
  }
`

const CORNER = '-0.25rem'
/** Towards the middle of the screen. */
const places: Record<PanelPosition, ReturnType<typeof css>> = {
  right: css`top: ${CORNER}; left: ${CORNER};`,
  left: css`top: ${CORNER}; right: ${CORNER};`,
  top: css`bottom: ${CORNER}; left: ${CORNER};`,
  bottom: css`top: ${CORNER}; left: ${CORNER};`,
}

const Badge = styled.span`
  --halo: color-mix(in srgb, ${({ theme }) => theme.color.accent} 30%, transparent);
  position: absolute;
  ${({ theme }) => places[theme.panelPosition]}
  display: grid;
  place-items: center;
  width: 1.625rem;
  height: 1.625rem;
  border: 2px solid ${({ theme }) => theme.color.card};
  border-radius: ${borderRadius.round};
  background: ${({ theme }) => theme.color.accent};
  color: ${({ theme }) => theme.color.background};
  pointer-events: none;

  @media (prefers-reduced-motion: no-preference) {
    animation: ${pulse} 1.6s ease-in-out infinite;
  }
`

const finishingIcons = {
  transcribing: 'dictationOn',
  rewriting: 'sparkles',
  typing: 'keyboard',
} satisfies Record<string, IconName>

/** What the panel does, or wants, while it is folded up. */
export const OpenButtonBadge = () => {
  const finishing = useVoiceCommandsStore(selectHoldDictationFinishingPhase)
  const icon = useIsRunWaiting() ? 'help' : finishing && finishingIcons[finishing]
  return (
    icon && (
      <Badge>
        <Icon name={icon} size={0.875} weight="bold" />
      </Badge>
    )
  )
}
