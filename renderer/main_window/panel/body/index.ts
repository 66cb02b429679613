/** The open panel and its button. */
export { openEdge } from './edge-styles.ts'
export { PanelBody } from './panel-body.tsx'
export { PanelExpandButton } from './panel-expand-button.tsx'
