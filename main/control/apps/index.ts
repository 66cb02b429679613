/** Programs on this computer, by the names that people say. */
export { DeviceControlsService } from './device-controls-service.ts'
export { answerAppRequests } from './requests.ts'
