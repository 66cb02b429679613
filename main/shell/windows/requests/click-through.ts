import type { Point, Screen } from 'electron'
import type { PanelWindow } from '#main/shell/ipc'
import { sendToRenderer } from '#main/shell/ipc'

const LOOK_INTERVAL_MS = 100

interface PointerServices {
  readonly screen: Pick<Screen, 'getCursorScreenPoint'>
  readonly platform: NodeJS.Platform
}

/** Where the pointer is on the window's page; null while it is elsewhere. */
export const pointerOn = (window: PanelWindow | null, pointer: Point): Point | null => {
  if (!window || window.isDestroyed()) return null
  const { x, y, width, height } = window.getContentBounds()
  const [across, down] = [pointer.x - x, pointer.y - y]
  if (across < 0 || down < 0 || across >= width || down >= height) return null
  const zoom = window.webContents.getZoomFactor()
  return { x: across / zoom, y: down / zoom }
}

/**
 * Lets clicks go through the panel, whose page has to notice all the same when the pointer comes to it. Windows
 * would let every move of the mouse wait for this process, and stop telling of them once it was late: there we look
 * where the pointer is.
 */
export const clickThrough = ({ screen, platform }: PointerServices) => {
  let timer: ReturnType<typeof setInterval> | undefined
  return (panel: PanelWindow, isOn: boolean): void => {
    clearInterval(timer)
    if (platform !== 'win32') {
      panel.setIgnoreMouseEvents(isOn, isOn ? { forward: true } : undefined)
      return
    }
    panel.setIgnoreMouseEvents(isOn)
    if (!isOn) return
    let last = screen.getCursorScreenPoint()
    timer = setInterval(() => {
      if (panel.isDestroyed()) return clearInterval(timer)
      const pointer = screen.getCursorScreenPoint()
      const hasMoved = pointer.x !== last.x || pointer.y !== last.y
      last = pointer
      if (hasMoved && pointerOn(panel, pointer)) sendToRenderer(panel, 'panel-pointer-over')
    }, LOOK_INTERVAL_MS)
  }
}
