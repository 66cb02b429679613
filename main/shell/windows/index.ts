/** The application's windows, their rules and what they ask about themselves. */
export { DockVisibility } from './dock-visibility.ts'
export { returnFocusToProgram } from './focus-return.ts'
export { ownPanelRoute, registerPanelRequests } from './panel-requests.ts'
export { relayMessages } from './relay-messages.ts'
export { registerWindowRequests } from './requests.ts'
export { WindowFactory } from './window-factory.ts'
export { WindowManagementService } from './window-management-service.ts'
