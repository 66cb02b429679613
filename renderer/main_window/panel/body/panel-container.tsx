import { type ReactNode, useLayoutEffect, useRef } from 'react'
import { styled, useTheme } from 'styled-components'
import { AnimatedBorderContainer } from '#renderer/design-system/motion'
import { boxShadow, panelShadowRoom } from '#shared/theme'
import { useIsRemoteDevice } from '../device/index.ts'
import { followPanelKeys } from '../focus/index.ts'
import { openEdge } from './edge-styles.ts'
import { useIsActive } from './use-is-active.ts'

/** Its border tells at a glance when something is at work, and when commands go to another device. */
const Frame = styled(AnimatedBorderContainer)`
  width: 100%;
  border: 1px solid ${({ theme }) => theme.color.border};
  box-shadow: ${boxShadow.panel};
  color: ${({ theme }) => theme.color.text};
  ${openEdge}
  overflow: visible;

  /* Behind a dialog. */
  :root:has([data-veil]) & {
    filter: brightness(0.6);
  }
`

const Content = styled.div`
  display: flex;
  flex-direction: ${({ theme }) => (theme.panelOrientation === 'vertical' ? 'column' : 'row')};
  gap: 0.75rem;
  /* A long list or large letters need more than there is. */
  max-height: calc(var(--panel-room, 100vh) - 2 * ${panelShadowRoom} - 2px);
  overflow-y: auto;
  /* Its room is kept free, or buttons would move aside under the pointer when a longer tab opens. */
  scrollbar-gutter: stable;
  scrollbar-width: thin;
  padding: 0.5rem 0.75rem 0.75rem;
  border-radius: inherit;
  outline: var(--desktop-environment-outline-width, 0) solid var(--desktop-environment-outline, transparent);
  outline-offset: calc(-1 * var(--desktop-environment-outline-width, 0px));
  background: ${({ theme }) => theme.color.card};
  direction: ltr;
`

/** The frame of the open panel. */
export const PanelContainer = ({ children }: { children: ReactNode }) => {
  const { button, color } = useTheme()
  const isRemote = useIsRemoteDevice()
  const panel = useRef<HTMLDivElement>(null)
  // Before the first letter can come: people write as soon as they have asked for the panel.
  useLayoutEffect(() => (panel.current ? followPanelKeys(panel.current) : undefined), [])
  return (
    <Frame
      isAnimating={useIsActive()}
      fallbackBorderColor={isRemote ? color.remoteDevice : button.secondary.background}
    >
      <Content ref={panel} id="panelOverlay" tabIndex={-1}>
        {children}
      </Content>
    </Frame>
  )
}
