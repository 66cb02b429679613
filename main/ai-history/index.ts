/** What the assistant did for each user, kept on this computer. */
export { AiHistoryService } from './ai-history-service.ts'
export { explainMacKeychainAccess, runWithPanelPromptVisible } from './keychain.ts'
export { registerHistoryRequests } from './requests.ts'
