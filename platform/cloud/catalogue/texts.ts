import { type DisplayLocale, getClosestDisplayLocale } from '#shared/localization'
import de from './texts/de.json'
import en from './texts/en.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

export type CatalogueTexts = typeof en
export type ActionName = keyof CatalogueTexts['actions']

export const textsIn: Readonly<Record<DisplayLocale, CatalogueTexts>> = {
  en,
  es,
  fr,
  it,
  de,
  ja,
  'zh-hans': zhHans,
}

/** Phrases are listened for in the voice language, whatever is shown. */
export const textsFor = (voiceLocale: string): CatalogueTexts =>
  textsIn[getClosestDisplayLocale(voiceLocale) ?? 'en']
