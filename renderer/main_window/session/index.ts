/**
 * The stores and rules of the session, which every feature of the windows may read. No components.
 *
 * For others:
 * - `cloud()`: a window's calls of the cloud
 * - `readCopy`, `writeCopy`: a window's copies of what the cloud holds
 * - `ListNews`: a list of which news come in while the cloud is asked for it
 * - `isLater`: which of two records is the newer one, whatever arrived first
 * - `onTopOfNewest`: saves a change without taking back what other devices have changed
 * - `spokenLocale`: the language in which the user speaks
 * - `joinSignOut`: what has to be finished and forgotten at a sign-out
 */

export type { AccountPiece } from './account-piece.ts'
export { useAuthStore } from './auth-store.ts'
export { clientId, cloud, prepareCloud, redirectUri } from './cloud.ts'
export { type LandingWord, takeLandingWord, tellLanding } from './landing-word.ts'
export { isLater, ListNews } from './list-news.ts'
export { notificationsSignOut, useNotificationStore } from './notifications-store.ts'
export { onTopOfNewest } from './on-top-of-newest.ts'
export {
  followOrganizations,
  organizationsData,
  organizationsSignOut,
  useCurrentOrganization,
  useOrganizationStore,
} from './organizations/index.ts'
export { noteSignInOpened, signInState } from './sign-in-request.ts'
export { joinSignOut, type SignOutStep } from './sign-out-steps.ts'
export { startOver } from './start-over.ts'
export { readCopy, readListCopy, writeCopy } from './stored-copies.ts'
export { clearWebStorage, restoreTokens, storedRefreshToken } from './token-storage.ts'
export { useSignout } from './use-signout.ts'
export {
  followDisplayLanguage,
  followUserChanges,
  selectInterests,
  selectIsLanguageHeard,
  selectIsNewcomer,
  spokenLocale,
  useCurrentUserStore,
  userSignOut,
} from './user/index.ts'
export { chosenLanguages, rememberLanguages } from './visitor-languages.ts'
export { emptyLocalStorage, keepSenses, lastSenses, noteSenses, visitorSenses } from './visitor-senses.ts'
