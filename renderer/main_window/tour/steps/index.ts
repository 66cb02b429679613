export type { Awaited, RequiredState, TourStep, TourWindow } from './tour-step.ts'
export { getTourStepsForKey } from './tours.ts'
