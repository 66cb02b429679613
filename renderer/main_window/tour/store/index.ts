export { followTours, tourSignOut } from './follow-tours.ts'
export { backButton, nextButton, pressTourButton, skipButton } from './tour-buttons.ts'
export { initiatorRef, useTourStore } from './tour-store.ts'
