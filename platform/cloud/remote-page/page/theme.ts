import { borderRadius, color } from '#shared/theme'

const light: Readonly<Record<string, string>> = {
  page: color.bg_light,
  card: '#ffffff',
  line: color.border,
  text: color.primary_dark,
  quiet: color.neutral,
  field: '#ffffff',
  'field-line': color.neutral_light,
  button: color.primary,
  'button-over': color.primary_dark,
  'on-button': '#ffffff',
  chosen: color.primary_medium_light,
  good: color.success_dark,
  error: color.error,
  mark: color.tertiary,
}

const dark: typeof light = {
  page: color.primary_intense,
  card: '#0b2133',
  line: '#1d3b53',
  text: color.dark_text,
  quiet: '#9bb0bf',
  field: '#081b2b',
  'field-line': color.primary_medium,
  button: '#8fc6e0',
  'button-over': '#b4dbed',
  'on-button': color.primary_intense,
  chosen: '#12324a',
  good: '#8fd16a',
  error: '#f79a94',
  mark: color.tertiary,
}

const rule = (colors: typeof light): string =>
  `:root { ${Object.entries(colors)
    .map(([name, value]) => `--${name}: ${value};`)
    .join(' ')} }`

const corners = { corner: borderRadius.md, 'card-corner': borderRadius.card }

/** Gives the style sheet the product's colours and corners. */
export const applyTheme = (): void => {
  const style = document.createElement('style')
  style.textContent = `${rule({ ...light, ...corners })} @media (prefers-color-scheme: dark) { ${rule(dark)} }`
  document.head.append(style)
}
