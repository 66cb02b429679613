/** Everything that can be said, to be found and pressed. */
export { PanelAppControlsList } from './panel-app-controls-list.tsx'
export { tellFavorites } from './tell-favorites.ts'
