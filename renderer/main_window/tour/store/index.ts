export { followTours, tourSignOut } from './follow-tours.ts'
export { initiatorRef, useTourStore } from './tour-store.ts'
