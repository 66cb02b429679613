/** The panel's window: its place on the screen, and everything that goes on in it. */
export { PanelLayout } from './panel-layout.tsx'
export { PanelOverlayPage } from './panel-overlay-page.tsx'
