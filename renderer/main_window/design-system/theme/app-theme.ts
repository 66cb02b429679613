import type { PanelPosition } from '#shared/settings'
import { type ComponentTheme, componentDarkTheme, componentLightTheme } from './component-themes.ts'
import { type StyleTheme, styleDarkTheme, styleLightTheme } from './style-themes.ts'

export type ThemeMode = 'light' | 'dark'
export type Spacing = 'comfortable'

export interface ThemeChoices {
  mode: ThemeMode
  spacing: Spacing
  /** Font size of the root element in px: everything sized in rem follows it. */
  scaleSize: number
  panelButtonScaleSize: number
  panelPosition: PanelPosition
}

export interface AppTheme extends StyleTheme, ThemeChoices {
  panelOrientation: 'vertical' | 'horizontal'
  component: ComponentTheme
}

declare module 'styled-components' {
  export interface DefaultTheme extends AppTheme {}
}

export const appThemeOf = (choices: ThemeChoices): AppTheme => ({
  ...(choices.mode === 'dark' ? styleDarkTheme : styleLightTheme),
  ...choices,
  panelOrientation:
    choices.panelPosition === 'left' || choices.panelPosition === 'right' ? 'vertical' : 'horizontal',
  component: choices.mode === 'dark' ? componentDarkTheme : componentLightTheme,
})
