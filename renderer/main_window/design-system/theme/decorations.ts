import type { ThemeMode } from './app-theme.ts'

/** The waves behind the first pages, from the back to the front. */
export const waveColors: Readonly<Record<ThemeMode, readonly string[]>> = {
  light: ['#88c8ec', '#7fb6dd', '#769fcd', '#6b86bc', '#5f6ea8', '#4f5c93', '#3e496f'],
  dark: ['#3a5069', '#354861', '#314159', '#2b3950', '#263248', '#222c40', '#1d2536'],
}

/** Slides along the border of what is at work. */
export const activityColors: readonly string[] = [
  '#f79533',
  '#f37055',
  '#ef4e7b',
  '#a166ab',
  '#5073b8',
  '#1098ad',
  '#07b39b',
  '#6fba82',
]

/** Marks what can't be reached without a network. */
export const offlineColor: Readonly<Record<ThemeMode, string>> = { light: '#4b5563', dark: '#a3b1bf' }
