export type { Awaited, RequiredState, Sense, TourStep, TourWindow } from './tour-step.ts'
export { getTourStepsForKey } from './tours.ts'
