import type { MouseEvent, ReactNode } from 'react'
import { styled } from 'styled-components'
import { pageValues, sendFromRenderer } from '#renderer/messaging'
import { getDesktopEnvironmentIdentity } from '#shared/build'
import { useZoomFactor } from '../hooks/index.ts'

/** In px on the screen, at any zoom: as high as the strip that holds the system's window buttons. */
export const TITLE_BAR_HEIGHT = 32

/** What the system's window buttons take of its ends, in px on the screen. */
const buttonWidths = { MacOS: { start: 72, end: 0 }, others: { start: 0, end: 138 } }

/** Its controls, and the menus that they open, take their presses for themselves. */
const resizeWindow = ({ target, currentTarget }: MouseEvent) => {
  const isOnBar = target instanceof Element && currentTarget.contains(target) && !target.closest('button, a')
  if (isOnBar) sendFromRenderer('shell-title-bar-double-click')
}

/** The ground of everything that stands beside the system's window buttons. */
export const TitleBarGround = styled.div.attrs({ onDoubleClick: resizeWindow })`
  display: flex;
  flex-shrink: 0;
  align-items: center;
  background: ${({ theme }) => getDesktopEnvironmentIdentity().outlineColor ?? theme.titleBar.background};
  color: ${({ theme }) => theme.titleBar.textBody};
  app-region: drag;

  & :is(button, a) {
    app-region: no-drag;
  }
`

const Strip = styled(TitleBarGround)`
  justify-content: space-between;
  gap: 0.5rem;
`

interface TitleBarProps {
  /** It is never lower than the window buttons. */
  height?: string
  /** Stands between the window's edge and its buttons. */
  children?: ReactNode
}

/** The upper edge of a window, by which it is moved. */
export const TitleBar = ({ height = `${TITLE_BAR_HEIGHT}px`, children }: TitleBarProps) => {
  const zoomFactor = useZoomFactor()
  const { start, end } = buttonWidths[pageValues().processOS === 'MacOS' ? 'MacOS' : 'others']
  return (
    <Strip
      style={{
        height,
        minHeight: TITLE_BAR_HEIGHT / zoomFactor,
        paddingInline: `${start / zoomFactor}px ${end / zoomFactor}px`,
      }}
    >
      {children}
    </Strip>
  )
}
