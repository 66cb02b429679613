/** The kinds of notices, from the quietest to the most urgent. */
export type BannerColor = 'default' | 'light' | 'accent' | 'info' | 'warning' | 'error'
