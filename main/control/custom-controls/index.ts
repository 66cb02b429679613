/** The way of a control that was fired to whoever carries it out. */
export { GlobalCustomControlsService } from './global-custom-controls-service.ts'
export { tellUnknownProfiles } from './unknown-profiles.ts'
