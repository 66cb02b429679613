import type { ReactNode } from 'react'
import { type DefaultTheme, ThemeProvider, useTheme } from 'styled-components'

/** What a part of the interface is for: nothing in particular, or one of the panel's modes. */
export type Tone = 'accent' | 'control' | 'create' | 'automate'

const toned = (theme: DefaultTheme, tone: Tone): DefaultTheme => {
  if (tone === 'accent') return theme
  const accent = theme.color[tone]
  const text = theme.color.background
  const role = {
    text,
    background: accent,
    border: accent,
    hoverText: text,
    hoverBackground: `color-mix(in srgb, ${accent} 85%, ${theme.color.text})`,
    icon: text,
  }
  return {
    ...theme,
    color: { ...theme.color, accent },
    button: { ...theme.button, accent: role, send: role },
  }
}

/**
 * Gives everything inside it one accent: whatever reads the accent or the send colours takes the tone's. What is
 * inside stays as it is when the tone changes.
 */
export const InTone = ({ tone, children }: { tone: Tone; children: ReactNode }) => (
  <ThemeProvider theme={toned(useTheme(), tone)}>{children}</ThemeProvider>
)
