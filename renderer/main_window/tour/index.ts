/**
 * Guided tours, which lead people through the main window and the panel.
 *
 * For others:
 * - `getTourStepsForKey`: a tour's name, what it shows and its icon
 */
export { type Awaited, getTourStepsForKey, type RequiredState, type Sense } from './steps/index.ts'
export {
  followTours,
  initiatorRef,
  pressTourButton,
  type TourTrouble,
  tourLabels,
  tourSignOut,
  useTourStore,
} from './store/index.ts'
export { TourLayer } from './tour-layer.tsx'
