import { createContext } from 'react'
import type { PanelPosition } from '#shared/settings'
import type { Spacing, ThemeMode } from './app-theme.ts'

export interface ThemeContextValue {
  theme: ThemeMode
  /** Holds until the system's own preference next changes. */
  setThemeDirectly(mode: ThemeMode): void
  spacing: Spacing
  setSpacing(spacing: Spacing): void
  scaleSize: number
  setScaleSize(px: number): void
  panelButtonScaleSize: number
  setPanelButtonScaleSize(px: number): void
  panelPosition: PanelPosition
  setPanelPosition(position: PanelPosition): void
}

const ignore = () => {}

export const ThemeContext = createContext<ThemeContextValue>({
  theme: 'light',
  setThemeDirectly: ignore,
  spacing: 'comfortable',
  setSpacing: ignore,
  scaleSize: 16,
  setScaleSize: ignore,
  panelButtonScaleSize: 16,
  setPanelButtonScaleSize: ignore,
  panelPosition: 'right',
  setPanelPosition: ignore,
})
