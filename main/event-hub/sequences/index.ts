/** Who takes part in what the hub passes on or sets off, in four lists. */
export { hubEventListeners } from './hub-events.ts'
export { runPhases, startPhases, type TellFailure } from './phases.ts'
export { settingsListeners } from './settings-listeners.ts'
export { signOutSteps } from './sign-out-steps.ts'
export { userScopeListeners } from './user-scope-listeners.ts'
