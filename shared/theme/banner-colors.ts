/** The kinds of notices, from the quietest to the most urgent. */
export type BannerColor = 'default' | 'accent' | 'info' | 'warning' | 'error'
