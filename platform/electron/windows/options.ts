import type { WebPreferences } from '../contents/page-settings.ts'
import { colourOf } from '../desktop/colour.ts'
import type { Area } from '../desktop/desktop.ts'
import type { SizeLimits } from '../desktop/frame.ts'
import type { TitleButtonsOptions } from '../desktop/title-buttons.ts'
import { runtime } from '../runtime.ts'

export interface TitleBarOverlay {
  readonly color?: string
  readonly symbolColor?: string
  readonly height?: number
}

export interface BrowserWindowOptions {
  readonly width?: number
  readonly height?: number
  readonly x?: number
  readonly y?: number
  readonly minWidth?: number
  readonly minHeight?: number
  readonly maxWidth?: number
  readonly maxHeight?: number
  readonly center?: boolean
  readonly useContentSize?: boolean
  readonly show?: boolean
  readonly paintWhenInitiallyHidden?: boolean
  readonly title?: string
  readonly frame?: boolean
  readonly titleBarStyle?: 'default' | 'hidden' | 'hiddenInset' | 'customButtonsOnHover'
  readonly titleBarOverlay?: TitleBarOverlay | boolean
  readonly backgroundColor?: string
  readonly transparent?: boolean
  readonly hasShadow?: boolean
  readonly opacity?: number
  readonly alwaysOnTop?: boolean
  readonly skipTaskbar?: boolean
  readonly focusable?: boolean
  readonly resizable?: boolean
  readonly movable?: boolean
  readonly minimizable?: boolean
  readonly maximizable?: boolean
  readonly closable?: boolean
  readonly fullscreen?: boolean
  readonly fullscreenable?: boolean
  readonly autoHideMenuBar?: boolean
  readonly webPreferences?: WebPreferences
}

/** No window is larger than the window system can count. */
export const unlimited = 0x7fff

export const hasTitleBar = ({ frame = true, titleBarStyle = 'default' }: BrowserWindowOptions): boolean =>
  frame && titleBarStyle === 'default'

export const limitsOf = (options: BrowserWindowOptions): SizeLimits => ({
  minWidth: options.minWidth ?? 0,
  minHeight: options.minHeight ?? 0,
  maxWidth: options.maxWidth ?? unlimited,
  maxHeight: options.maxHeight ?? unlimited,
})

export const firstBounds = (options: BrowserWindowOptions): Area => {
  const { width = 800, height = 600, x, y } = options
  const size = { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) }
  if (x === undefined || y === undefined || options.center) return { ...size, ...centred(size) }
  return { ...size, x: Math.round(x), y: Math.round(y) }
}

export const centred = ({ width, height }: { width: number; height: number }): { x: number; y: number } => {
  const area = runtime.desktop.monitors[0]?.workArea ?? { x: 0, y: 0, width, height }
  return {
    x: Math.max(area.x, Math.round(area.x + (area.width - width) / 2)),
    y: Math.max(area.y, Math.round(area.y + (area.height - height) / 2)),
  }
}

/** How the buttons look that a window without a title bar has over its page; none unless it asks for them. */
export const buttonsOf = (
  { titleBarOverlay = false }: BrowserWindowOptions,
  change: TitleBarOverlay = {},
): TitleButtonsOptions | undefined => {
  if (!titleBarOverlay) return undefined
  const overlay = { ...(titleBarOverlay === true ? {} : titleBarOverlay), ...change }
  const { color, symbolColor = '#000000', height = 32 } = overlay
  return { colour: colourOf(color), symbolColour: colourOf(symbolColor), height }
}
