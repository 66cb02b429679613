import { type ReactNode, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import { I18nProvider } from 'react-aria-components/I18nProvider'
import { useTranslation } from 'react-i18next'
import { ThemeProvider } from 'styled-components'
import { APP_SETTINGS, isUsableScale, type PanelPosition } from '#shared/settings'
import { appThemeOf, type Spacing, type ThemeMode } from './app-theme.ts'
import { GlobalStyles } from './global-styles.ts'
import { ThemeContext } from './theme-context.ts'

const DEFAULT_SCALE = 16
const darkPreference = () => window.matchMedia('(prefers-color-scheme: dark)')
const modeOf = ({ matches }: { matches: boolean }): ThemeMode => (matches ? 'dark' : 'light')

const storedScales = () => {
  const scaleOf = (value: unknown) => (isUsableScale(value) ? value : DEFAULT_SCALE)
  let settings: Partial<Record<string, unknown>> | null = null
  try {
    settings = JSON.parse(localStorage.getItem(APP_SETTINGS) ?? 'null')
  } catch {
    // An unreadable copy must not keep the page from showing.
  }
  return {
    scaleSize: scaleOf(settings?.uiScaleSize),
    panelButtonScaleSize: scaleOf(settings?.panelButtonScaleSize),
  }
}

/**
 * The ready-made controls keep the focus from a menu until no transition runs any more, and some never end: those
 * of rows that aren't drawn, or of a window that was hidden. So they don't hear of any.
 */
const hideTransitions = () => {
  const hide = (event: Event) => event.stopPropagation()
  window.addEventListener('transitionrun', hide, { capture: true })
  return () => window.removeEventListener('transitionrun', hide, { capture: true })
}

/** Light or dark, the interface's scale, the panel's side and the controls' language, for everything below it. */
export const ThemeContextLoader = ({ children }: { children: ReactNode }) => {
  const [mode, setThemeDirectly] = useState(() => modeOf(darkPreference()))
  const [stored] = useState(storedScales)
  const [scaleSize, setScaleSize] = useState(stored.scaleSize)
  const [panelButtonScaleSize, setPanelButtonScaleSize] = useState(stored.panelButtonScaleSize)
  const [spacing, setSpacing] = useState<Spacing>('comfortable')
  const [panelPosition, setPanelPosition] = useState<PanelPosition>('left')

  useLayoutEffect(hideTransitions, [])
  useEffect(() => {
    const preference = darkPreference()
    const follow = (event: MediaQueryListEvent) => setThemeDirectly(modeOf(event))
    preference.addEventListener('change', follow)
    return () => preference.removeEventListener('change', follow)
  }, [])

  // The ready-made controls bring their own words, and write dates and numbers.
  const { language } = useTranslation().i18n

  const context = useMemo(
    () => ({
      theme: mode,
      setThemeDirectly,
      spacing,
      setSpacing,
      scaleSize,
      setScaleSize,
      panelButtonScaleSize,
      setPanelButtonScaleSize,
      panelPosition,
      setPanelPosition,
    }),
    [mode, spacing, scaleSize, panelButtonScaleSize, panelPosition],
  )
  const theme = useMemo(
    () => appThemeOf({ mode, spacing, scaleSize, panelButtonScaleSize, panelPosition }),
    [mode, spacing, scaleSize, panelButtonScaleSize, panelPosition],
  )

  return (
    <ThemeContext value={context}>
      <ThemeProvider theme={theme}>
        <GlobalStyles />
        <I18nProvider locale={language}>{children}</I18nProvider>
      </ThemeProvider>
    </ThemeContext>
  )
}
