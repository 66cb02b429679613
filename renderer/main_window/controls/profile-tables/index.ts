/** What a profile holds beside its macros, to read: tables of what somebody does and what follows. */
export { ProfileSummaryPage } from './profile-summary-page.tsx'
export {
  AssociatedProgramsTable,
  DictationTable,
  HotkeysTable,
  KeyBindingsTable,
  TalkbackTable,
  withMacroNames,
} from './tables.tsx'
