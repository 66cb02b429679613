import type { Rectangle } from 'electron'
import type { PanelPosition, ScreenPosition } from '#shared/settings'

/** The panel's thickness at a side of the screen, and at its top or bottom. */
export const panelWidth = 450
export const panelHeight = 300

/** Where a window of that size stands in the work area; an unknown name means the top left corner. */
export const overlayPosition = (
  position: ScreenPosition,
  width: number,
  height: number,
  workArea: Rectangle,
): { windowX: number; windowY: number } => {
  const right = workArea.width - width
  const bottom = workArea.height - height
  let x = 0
  let y = 0
  if (position.includes('right')) x = right
  else if (position === 'top-center' || position === 'bottom-center') x = right / 2
  if (position.includes('bottom')) y = bottom
  else if (position === 'left-center' || position === 'right-center') y = bottom / 2
  return { windowX: Math.round(workArea.x + x), windowY: Math.round(workArea.y + y) }
}

/** The strip of the work area that a docked panel fills; an unknown side counts as the right one. */
export const dockedPanelBounds = (position: PanelPosition, workArea: Rectangle): Rectangle => {
  const width = Math.min(panelWidth, workArea.width)
  const height = Math.min(panelHeight, workArea.height)
  switch (position) {
    case 'top':
      return { ...workArea, height }
    case 'bottom':
      return { ...workArea, y: workArea.y + workArea.height - height, height }
    case 'left':
      return { ...workArea, width }
    default:
      return { ...workArea, x: workArea.x + workArea.width - width, width }
  }
}

/** In the middle of what a docked panel leaves free: it floats above the window, and would cover its buttons. */
export const boundsBesidePanel = (
  size: { readonly width: number; readonly height: number },
  position: PanelPosition,
  workArea: Rectangle,
): Rectangle => {
  const panel = dockedPanelBounds(position, workArea)
  const isAcross = position === 'top' || position === 'bottom'
  const free = {
    x: position === 'left' ? workArea.x + panel.width : workArea.x,
    y: position === 'top' ? workArea.y + panel.height : workArea.y,
    width: workArea.width - (isAcross ? 0 : panel.width),
    height: workArea.height - (isAcross ? panel.height : 0),
  }
  const width = Math.min(size.width, free.width)
  const height = Math.min(size.height, free.height)
  return {
    x: Math.round(free.x + (free.width - width) / 2),
    y: Math.round(free.y + (free.height - height) / 2),
    width,
    height,
  }
}

export const mainWindowSize = ({ width, height }: Rectangle): { width: number; height: number } => ({
  width: Math.min(900, Math.round(0.6 * width)),
  height: Math.min(height, 1200),
})
