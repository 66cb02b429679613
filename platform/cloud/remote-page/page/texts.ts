import { type DisplayLocale, getClosestDisplayLocale } from '#shared/localization'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

const all: Readonly<Record<DisplayLocale, typeof en>> = { en, es, fr, it, de, ja, 'zh-hans': zhHans }

/** The first of the browser's languages that the page speaks. */
export const locale: DisplayLocale =
  navigator.languages.map(getClosestDisplayLocale).find((code) => code !== null) ?? 'en'

export const texts = all[locale]
