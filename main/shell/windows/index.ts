/**
 * The application's windows, their rules and what they ask about themselves.
 *
 * For others:
 * - `notify`: telling people something while they are in other programs
 * - `whenPanelListens` of `WindowManagementService`: telling the panel what must not get lost while it starts
 */

export { DockVisibility } from './behaviour/dock-visibility.ts'
export { KeyboardHandover } from './behaviour/keyboard-handover.ts'
export {
  pressSettled,
  returnFocusToOwnText,
  returnFocusToProgram,
} from './requests/focus-return.ts'
export { HandsFreeMemory } from './requests/hands-free-memory.ts'
export { registerNotices } from './requests/notices.ts'
export { type NotificationMaker, notify } from './requests/notify.ts'
export { ownPanelRoute, registerPanelRequests } from './requests/panel-requests.ts'
export { relayMessages } from './requests/relay-messages.ts'
export { relayTours } from './requests/relay-tours.ts'
export { registerWindowRequests } from './requests/window-requests.ts'
export { WindowFactory } from './window-factory.ts'
export { WindowManagementService } from './window-management-service.ts'
