/**
 * The product's palette. The main process paints window backgrounds and title bars from it, the windows
 * everything else. Screens read roles of the style themes, which choose from here for light and dark.
 */
export const color = {
  bg_dark: '#041829',
  bg_light: '#FAFAFA',
  dark_text: '#EEEEEE',
  surface_page: '#F5F4F8',
  surface_subtle: '#EEEDF3',

  primary_intense: '#051321',
  primary_dark: '#0A2E45',
  primary: '#12557A',
  primary_medium_light: '#E3EDF4',
  primary_medium: '#5B87A6',
  primary_light: '#1E3A52',
  primary_card_border: '#D6E4F0',
  primary_light_text: '#EDF1F5',

  secondary: '#2E3070',
  secondary_medium_light: '#e6e6f5',
  secondary_medium: '#706fa0',
  secondary_light: '#8888B8',
  secondary_card_border: '#D8D5EE',
  secondary_light_text: '#EEEDF3',

  tertiary: '#EE486F',

  accent: '#4E8FAD',
  accent_light: '#7AAFC8',
  accent_medium_light: '#E4EFF4',
  accent_dark: '#34738E',
  accent_card_border: '#C2DBE6',
  accent_light_text: '#D6E4F0',
  accent_light_card: '#E4EFF4',

  accent_2: '#F4AE10',
  accent_2_light: '#F2C94C',
  accent_2_medium_light: '#FDF3D6',
  accent_2_dark: '#D4900A',
  accent_2_card_border: '#FAEEC4',
  accent_light_tag: '#C88309',
  accent_2_dark_text: '#754f03',

  error: '#BA1A1A',
  error_light: '#E05555',
  error_medium_light: '#FEF3F6',
  error_dark: '#7D0E0E',
  error_card_border: '#FADDE2',

  success: '#3A8020',
  success_light: '#5A9E28',
  success_medium_light: '#E0EED0',
  success_dark: '#255C10',
  success_card_border: '#CEEAB0',

  border: '#DDD8D0',
  border_dark: '#C8C4BC',
  diminished_dark: '#A9A9A9',
  diminished_light: '#666666',
  neutral: '#565C61',
  neutral_light: '#87909B',
  neutral_medium: '#6b7280',
  neutral_dark: '#42474e',
  neutral_accent_1: '#EEEDF3',
  neutral_accent_2: '#F5F4F8',
  neutral_primary: '#D6E4F0',
} as const

export const translucentColor = {
  accent_50: 'rgba(110, 235, 255, 0.5)',
  accent_20: 'rgba(110, 235, 255, 0.2)',
  primary_50: 'rgba(227, 22, 91, 0.5)',
  dark_90: 'rgba(6, 40, 68, 0.9)',
  dark_semi_transparent: 'rgba(6, 40, 68, 0.9)',
} as const

/** The colour of everything that records what the person does. */
export const RECORD_RED = '#e5484d'
