export { GlobalCustomControlsService } from './global-custom-controls-service.ts'
