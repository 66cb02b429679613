import type { ReactNode } from 'react'
import { ThemeProvider, useTheme } from 'styled-components'

/** What a part of the interface is for: nothing in particular, or one of the panel's modes. */
export type Tone = 'accent' | 'control' | 'create' | 'automate'

/** Gives everything inside it one accent: whatever reads the accent or the send colours takes the tone's. */
export const InTone = ({ tone, children }: { tone: Tone; children: ReactNode }) => {
  const theme = useTheme()
  if (tone === 'accent') return children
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
  return (
    <ThemeProvider
      theme={{
        ...theme,
        color: { ...theme.color, accent },
        button: { ...theme.button, accent: role, send: role },
      }}
    >
      {children}
    </ThemeProvider>
  )
}
