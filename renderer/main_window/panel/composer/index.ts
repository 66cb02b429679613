/** Where people write what they would otherwise say. */
export { BackToText } from './back-to-text.tsx'
export { keepRequests } from './keep-requests.ts'
export { NewChatButton } from './new-chat-button.tsx'
export { returnEarlyText, returnText, showNotice, withdrawNotice } from './notice.ts'
export { PanelInputShell } from './panel-input-shell.tsx'
export { StopsInField } from './stops-in-field.tsx'
export { submitCommand, takeSentAt } from './submit-command.ts'
export { useTextOutcomes } from './use-text-outcomes.ts'
