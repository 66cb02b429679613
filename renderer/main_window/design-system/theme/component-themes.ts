import { borderRadius, color, translucentColor, typographyLineHeight, typographySize } from '#shared/theme'

/** What the ready-made controls (fields, dialogs, tooltips) read beside the style theme. */
export interface ComponentTheme {
  fontFamily: string
  formControlLabel: { fontWeight: number }
  inputLabel: { fontSize: string; fontWeight: number }
  helperText: { fontSize: string; lineHeight: number; marginTop: string; marginLeft: string }
  checkBox: { indeterminateColor: string }
  /** Presses answer by colour alone, never by a spreading circle. */
  hasRipple: false
  dialog: { borderRadius: string; backdrop: string }
  tooltip: {
    fontSize: string
    lineHeight: string
    text: string
    background: string
    enterDelayMs: number
    leaveDelayMs: number
    enterNextDelayMs: number
  }
}

const shared = {
  fontFamily: 'Archivo, sans-serif',
  formControlLabel: { fontWeight: 400 },
  inputLabel: { fontSize: '1rem', fontWeight: 400 },
  helperText: { fontSize: '0.8125rem', lineHeight: 1.35, marginTop: '0.2rem', marginLeft: '0.75rem' },
  hasRipple: false,
} as const

const tooltip = {
  fontSize: typographySize.font_sm,
  lineHeight: typographyLineHeight.font_xs,
  text: color.bg_light,
  enterDelayMs: 800,
  leaveDelayMs: 200,
  enterNextDelayMs: 400,
} as const

export const componentLightTheme: ComponentTheme = {
  ...shared,
  checkBox: { indeterminateColor: color.error },
  dialog: { borderRadius: borderRadius.frame, backdrop: 'rgba(5, 19, 33, 0.45)' },
  tooltip: { ...tooltip, background: translucentColor.dark_semi_transparent },
}

export const componentDarkTheme: ComponentTheme = {
  ...shared,
  checkBox: { indeterminateColor: color.error_light },
  dialog: { borderRadius: borderRadius.frame, backdrop: 'rgba(0, 0, 0, 0.65)' },
  // The page itself is dark here, so a tooltip has to stand out by being lighter.
  tooltip: { ...tooltip, background: color.primary_light },
}
