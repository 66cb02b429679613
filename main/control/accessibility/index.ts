export { AccessibilityChannel } from './accessibility-channel.ts'
export { isNorvantaFocusEditable } from './own-focus.ts'
export { CAN_TYPE_TIMEOUT_MS, requestAccessibilityMethod } from './request-accessibility-method.ts'
export { hasTargetChanged } from './typing-anchors.ts'
