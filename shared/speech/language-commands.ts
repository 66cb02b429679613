/** A wish to dictate in another language, or in the one before. */
export type DictationLanguageCommand =
  { readonly kind: 'set'; readonly language: string } | { readonly kind: 'toggle' }

const togglePhrases = [
  'switch language',
  'switch dictation language',
  'change dictation language',
  'toggle dictation language',
  'cambia lingua',
  'cambia lingua dettatura',
  'cambiar idioma',
  'cambiar idioma de dictado',
  'changer de langue',
  'changer la langue de dictée',
  'sprache wechseln',
  'diktiersprache wechseln',
]

const setPrefixes = [
  'dictate in',
  'dictation in',
  'dictation language',
  'switch dictation to',
  'detta in',
  'dettatura in',
  'dicta en',
  'dictado en',
  'dicte en',
  'dictée en',
  'diktiere auf',
  'diktat auf',
]

/** What people call each language, in any of ours; without accents too, as recognisers write them. */
const namesByLanguage = {
  en: 'english inglese inglés ingles anglais englisch',
  it: 'italian italiano italien italienisch',
  es: 'spanish español espanol spagnolo espagnol spanisch',
  fr: 'french français francais francese francés frances französisch',
  de: 'german deutsch tedesco alemán aleman allemand',
  pt: 'portuguese portoghese portugués portugues portugais portugiesisch',
  ja: 'japanese giapponese japonés japones japonais japanisch',
  zh: 'chinese mandarin cinese chino chinois chinesisch',
  nl: 'dutch olandese neerlandés néerlandais niederländisch',
}
const languagesByName = new Map(
  Object.entries(namesByLanguage).flatMap(([language, names]) =>
    names.split(' ').map((name) => [name, language] as const),
  ),
)

/** What somebody said about the language of dictation, or null when it is about something else. */
export const parseDictationLanguageCommand = (text: string): DictationLanguageCommand | null => {
  const said = text
    .toLowerCase()
    .replace(/[.,!?;:]+/g, ' ')
    .replace(/\s+/g, ' ')
    .trim()
  if (togglePhrases.includes(said)) return { kind: 'toggle' }
  for (const prefix of setPrefixes) {
    const language = said.startsWith(`${prefix} `) && languagesByName.get(said.slice(prefix.length + 1))
    if (language) return { kind: 'set', language }
  }
  return null
}

/** Every phrase of these commands, for a recogniser that hears only what it knows. */
export const dictationLanguageGrammarPhrases = (): string[] => [
  ...togglePhrases,
  ...setPrefixes.flatMap((prefix) => [...languagesByName.keys()].map((name) => `${prefix} ${name}`)),
]

/** The language's name as readers of `locale` know it. */
export const languageDisplayName = (code: string, locale: string): string => {
  try {
    return new Intl.DisplayNames([locale], { type: 'language' }).of(code) ?? code
  } catch {
    return code
  }
}
