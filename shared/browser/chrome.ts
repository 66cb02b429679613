/** The row of tabs, which stands in the place of the window's title bar. In pixels, as all here. */
export const BROWSER_TITLE_BAR_HEIGHT = 40
/** The whole strip above the page: the tabs, and the tools below them. */
export const BROWSER_CHROME_HEIGHT = 84
/** Where the tabs begin, clear of the window's buttons. */
export const BROWSER_MACOS_TRAFFIC_LIGHT_INSET = 78
/** Where the tabs end, clear of the window's buttons. */
export const BROWSER_WINDOWS_CONTROLS_INSET = 140
