/** The way of a control that was fired to whoever carries it out. */
export { GlobalCustomControlsService } from './global-custom-controls-service.ts'
export { relayControlMessages } from './relay.ts'
