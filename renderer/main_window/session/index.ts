/** The stores and rules of the session, which every feature of the windows may read. No components. */
export { type Banner, followAlertTopics, useAlertsStore } from './alerts-store.ts'
export { useAuthStore } from './auth-store.ts'
export { clientId, redirectUri } from './cloud.ts'
export { getOnLineStatus, useOnlineStatus } from './online-status.ts'
export { noteSignInFailed, noteSignInOpened, takeSignInFailed } from './sign-in-request.ts'
export { clearWebStorage, storedRefreshToken } from './token-storage.ts'
