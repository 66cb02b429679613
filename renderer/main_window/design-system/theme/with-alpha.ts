/** A hexadecimal colour of three or six digits, made see-through. */
export const withAlpha = (hex: string, alpha: number): string => {
  const digits = hex.replace(/^#/, '')
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits
  if (!/^[\da-f]{6}$/i.test(full)) throw new Error(`Invalid hex color: ${hex}`)
  const channels = [0, 2, 4].map((start) => Number.parseInt(full.slice(start, start + 2), 16))
  return `rgba(${channels.join(', ')}, ${alpha})`
}

/** The ground of chips and badges in a colour of their own. */
export const tintOf = (hex: string, mode: 'light' | 'dark'): string =>
  withAlpha(hex, mode === 'dark' ? 0.15 : 0.25)
