/** How documents look that no template of the person gives another look. */
export const NorvantaColors = {
  primaryDark: '062844',
  primary: '0A2E45',
  secondary: '2E3070',
  purple: '693B83',
  magenta: 'A4417A',
  pink: 'EE486F',
  accent: '4E8FAD',
  gold: 'F4AE10',
  light: 'F5F4F8',
  white: 'FFFFFF',
  bodyText: '2B2B2B',
  mutedText: '565C61',
} as const

export const NorvantaFonts = { heading: 'Calibri', body: 'Calibri' } as const

/** For programs, and for Chinese and Japanese, which the fonts above don't have. */
export const otherFonts = { code: 'Consolas', eastAsia: 'Microsoft YaHei' } as const
