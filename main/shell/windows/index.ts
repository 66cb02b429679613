export { DockVisibility } from './dock-visibility.ts'
export { WindowFactory } from './window-factory.ts'
export { WindowManagementService } from './window-management-service.ts'
