export {
  selectInterests,
  selectIsLanguageHeard,
  selectIsNewcomer,
  spokenLocale,
  useCurrentUserStore,
} from './current-user-store.ts'
export { followUserChanges, userSignOut } from './hub-changes.ts'
export { followDisplayLanguage } from './locales.ts'
