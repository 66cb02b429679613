export {
  type CurrentUserState,
  type UserLocalePreferences,
  useCurrentUserStore,
} from './current-user-store.ts'
export { followUserChanges, userSignOut } from './hub-changes.ts'
