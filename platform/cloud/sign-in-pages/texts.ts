import { type DisplayLocale, getSupportedLocale } from '#shared/localization'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

export type Texts = typeof en

export const textsOf: Readonly<Record<DisplayLocale, Texts>> = { en, es, fr, it, de, ja, 'zh-hans': zhHans }

/** The language that the application asks for, else the best one of those that the browser names. */
export const localeOf = (culture: string | null, acceptLanguage = ''): DisplayLocale => {
  const wishes = [culture, ...acceptLanguage.split(',').map((part) => part.split(';', 1)[0]?.trim())]
  for (const wish of wishes) {
    const locale = getSupportedLocale(wish, 'display')
    if (locale) return locale
  }
  return 'en'
}

export const fill = (text: string, name: string, value: string | number): string =>
  text.replace(`{${name}}`, () => String(value))

/** A pause as people say it, never shorter than it is: "30 seconds", "4 minutes". */
export const spokenTime = (milliseconds: number, locale: DisplayLocale): string => {
  const seconds = Math.ceil(milliseconds / 1000)
  const [unit, count] = seconds > 90 ? ['minute', Math.ceil(seconds / 60)] : ['second', seconds]
  return new Intl.NumberFormat(locale, { style: 'unit', unit, unitDisplay: 'long' }).format(count)
}
