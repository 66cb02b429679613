/**
 * The languages Norvanta speaks, and every text that it shows.
 *
 * To add texts: `resources/<language>/<namespace>/<section>.json` holds one section, so the key
 * "common:login.signIn" is `signIn` in `common/login.json`; texts that belong to no section stand in
 * `index.json`. Write them in all seven languages with the same keys and placeholders (a test compares
 * them). Users are addressed as "tú" in Spanish, "vous" in French, "tu" in Italian, "Sie" in German,
 * です・ます in Japanese and 您 in Chinese.
 *
 * For others:
 * - `i18n`: the texts outside of components; these take them from `useTranslation`
 * - `withDetail`: a sentence for people, with what a program or a server says itself
 * - `readSpokenChoice`: which of several things somebody picks by voice, or none
 */
export { getDefaultDictationCommands, getWhisperInitialPrompt } from './dictation-words.ts'
export { i18n, loadLanguage, type Translate } from './i18n.ts'
export * from './locales/index.ts'
export { defaultNS, namespaces, resources, type Texts } from './resources.ts'
export { readSpokenChoice, spokenChoiceWords } from './spoken-choices.ts'
export { withDetail } from './with-detail.ts'
