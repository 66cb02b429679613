/** The panel's side of guided tours. */
export { PanelTour } from './panel-tour.tsx'
export { usePanelTourNavigation } from './use-panel-tour-navigation.ts'
