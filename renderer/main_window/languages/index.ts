/** The languages that a user reads and speaks, and where both are chosen. */
export { LanguageDialog } from './language-dialog.tsx'
export { LanguageSection } from './language-section.tsx'
export { LocaleSelect } from './locale-select.tsx'
export { LocalizationEditDialog } from './localization-edit-dialog.tsx'
export { useLocaleDisplayName } from './use-locale-display-name.ts'
export { VoiceModelFallbackDialog } from './voice-model-fallback-dialog.tsx'
