/** All that is seen of the panel while it is folded up. */
export { PanelOpenButton } from './panel-open-button.tsx'
