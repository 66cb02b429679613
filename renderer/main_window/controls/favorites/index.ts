/** The stars that people give macros in the panel, on their way to the account. */
export { requestPanelFavorites } from './request-favorites.ts'
export { followFavorites, persistFavorites } from './save-favorites.ts'
