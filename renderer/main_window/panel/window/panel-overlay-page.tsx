import { useRef } from 'react'
import { css, styled } from 'styled-components'
import { DeviceControllerProvider } from '#renderer/controls'
import { PanelBody, PanelExpandButton } from '../body/index.ts'
import { useDesktopPanelStore } from '../store/index.ts'
import { EdgeAnchor } from './edge-anchor.ts'
import { PanelFocusKeeper } from './panel-focus-keeper.tsx'
import { useClickThrough } from './use-click-through.ts'
import { useEdgeOffset } from './use-edge-offset.ts'

/** The window is as wide as the panel at a side of the screen, and as wide as the screen at its top. */
const Wrapper = styled.div<{ $isOpen: boolean }>`
  position: absolute;
  ${({ theme }) => `${theme.panelPosition}: 0;`}
  ${({ theme, $isOpen }) =>
    $isOpen &&
    css`
      width: ${theme.panelOrientation === 'vertical' ? '100vw' : 'min(100vw, 60rem)'};
    `}
`

const Box = styled.div`
  max-width: 100vw;
  max-height: calc(100vh - 4px);
`

/** The panel, or its button, at its place along the edge of the screen. */
export const PanelOverlayPage = () => {
  const isOpen = useDesktopPanelStore((state) => state.isOpen)
  const offset = useDesktopPanelStore((state) => state.openButtonOffsetPercent)
  const isBlocked = useDesktopPanelStore((state) => state.isComposerPopoverOpen)
  const collapseButton = useRef<HTMLButtonElement>(null)
  const expandButton = useRef<HTMLButtonElement>(null)
  const wrapper = useRef<HTMLDivElement>(null)
  const box = useRef<HTMLDivElement>(null)
  const pointer = useClickThrough(box, isBlocked)
  useEdgeOffset(wrapper, offset)

  return (
    <>
      <PanelFocusKeeper panelRef={collapseButton} toggleButtonRef={expandButton} />
      <EdgeAnchor>
        <Wrapper ref={wrapper} $isOpen={isOpen}>
          <DeviceControllerProvider>
            <Box id="panel-overlay" ref={box} {...pointer}>
              {isOpen ? (
                <PanelBody panelRef={collapseButton} />
              ) : (
                <PanelExpandButton toggleButtonRef={expandButton} />
              )}
            </Box>
          </DeviceControllerProvider>
        </Wrapper>
      </EdgeAnchor>
    </>
  )
}
