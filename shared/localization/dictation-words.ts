import {
  DefaultVoiceLocale,
  type DisplayLocale,
  getLanguageOnly,
  getSupportedLocale,
  type VoiceLocale,
} from './locales/index.ts'

const english = ['type']

/** What people say before a text that is to be typed, until they choose words of their own. */
const dictationCommandsByLocale: Readonly<Record<VoiceLocale, readonly string[]>> = {
  'en-us': english,
  'en-gb': english,
  'en-in': english,
  es: ['escribe'],
  fr: ['tape'],
  it: ['scrivi'],
  de: ['schreiben'],
  ja: ['書く'],
  'zh-hans': ['输入'],
}

/** Asks the recogniser for sentences in Mandarin, written with the right characters. */
const whisperInitialPromptByDisplayLocale: Readonly<Partial<Record<DisplayLocale | 'zh-hant', string>>> = {
  'zh-hans': '以下是普通话句子。请使用简体中文。',
  'zh-hant': '以下句子為國語，請使用繁體中文。',
}

export const getDefaultDictationCommands = (locale: string | null | undefined): readonly string[] =>
  dictationCommandsByLocale[getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale]

/** Only for somebody who reads the language that they speak. */
export const getWhisperInitialPrompt = (
  displayLocale: string | null | undefined,
  whisperLanguage: string,
): string | undefined => {
  const display = getSupportedLocale(displayLocale, 'display')
  return display && getLanguageOnly(display) === getLanguageOnly(whisperLanguage)
    ? whisperInitialPromptByDisplayLocale[display]
    : undefined
}
