import { DefaultVoiceLocale, getSupportedLocale, type VoiceLocale } from './locales/index.ts'

type Words = Readonly<Record<VoiceLocale, readonly string[]>>

const words = (
  english: readonly string[],
  es: readonly string[],
  fr: readonly string[],
  it: readonly string[],
  de: readonly string[],
  ja: readonly string[],
  chinese: readonly string[],
): Words => ({ 'en-us': english, 'en-gb': english, 'en-in': english, es, fr, it, de, ja, 'zh-hans': chinese })

/** What a recogniser may hear for each number from 0 on: also words that sound alike. */
const numberWordsByValue: readonly Words[] = [
  words(['zero'], ['cero'], ['zéro'], ['zero'], ['null'], ['ぜろ'], ['零']),
  words(['one', 'won'], ['uno'], ['un'], ['uno'], ['eins'], ['いち'], ['一', '幺']),
  words(['two', 'to', 'too'], ['dos'], ['deux'], ['due'], ['zwei'], ['に'], ['二', '两']),
  words(['three'], ['tres'], ['trois'], ['tre'], ['drei'], ['さん'], ['三']),
  words(['four', 'for'], ['cuatro'], ['quatre'], ['quattro'], ['vier'], ['よん', 'し'], ['四']),
  words(['five'], ['cinco'], ['cinq'], ['cinque'], ['fünf'], ['ご'], ['五']),
  words(['six'], ['seis'], ['six'], ['sei'], ['sechs'], ['ろく'], ['六']),
  words(['seven'], ['siete'], ['sept'], ['sette'], ['sieben'], ['なな', 'しち'], ['七']),
  words(['eight'], ['ocho'], ['huit'], ['otto'], ['acht'], ['はち'], ['八']),
  words(['nine'], ['nueve'], ['neuf'], ['nove'], ['neun'], ['きゅう', 'く'], ['九']),
  words(['ten'], ['diez'], ['dix'], ['dieci'], ['zehn'], ['じゅう'], ['十']),
  words(['eleven'], ['once'], ['onze'], ['undici'], ['elf'], ['じゅういち'], ['十一']),
  words(['twelve'], ['doce'], ['douze'], ['dodici'], ['zwölf'], ['じゅうに'], ['十二']),
  words(['thirteen'], ['trece'], ['treize'], ['tredici'], ['dreizehn'], ['じゅうさん'], ['十三']),
  words(
    ['fourteen'],
    ['catorce'],
    ['quatorze'],
    ['quattordici'],
    ['vierzehn'],
    ['じゅうよん', 'じゅうし'],
    ['十四'],
  ),
  words(['fifteen'], ['quince'], ['quinze'], ['quindici'], ['fünfzehn'], ['じゅうご'], ['十五']),
]

/** What people say when they want none of the numbered things. */
const escapeWordsByLocale: Words = words(
  ['escape', 'cancel', 'exit'],
  ['escapar', 'cancelar', 'salir'],
  ['échapper', 'annuler', 'sortir'],
  ['scappare', 'annullare', 'uscire'],
  ['entkommen', 'abbrechen', 'beenden'],
  ['エスケープ', 'キャンセル', '終了'],
  ['退出', '取消', '离开'],
)

/** Every word that picks one of some numbered things, or none of them. */
export const spokenChoiceWords = (locale: string | null | undefined): string[] => {
  const voice = getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale
  return [
    ...numberWordsByValue.slice(1).flatMap((byLocale) => byLocale[voice]),
    ...escapeWordsByLocale[voice],
  ]
}

/** The number that somebody picks, -1 when they want none, or null when it's about something else. */
export const readSpokenChoice = (text: string, locale: string | null | undefined): number | null => {
  const spoken = text
    .trim()
    .toLowerCase()
    .replace(/[.!?。！？]+$/u, '')
  if (/^\d{1,3}$/.test(spoken)) return Number(spoken) || null
  const voice = getSupportedLocale(locale, 'voice') ?? DefaultVoiceLocale
  if (escapeWordsByLocale[voice].includes(spoken)) return -1
  const value = numberWordsByValue.findIndex((byLocale) => byLocale[voice].includes(spoken))
  return value > 0 ? value : null
}
