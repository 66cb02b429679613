import type { DisplayLocale } from '#shared/localization'
import type { Details } from '../records.ts'
import de from './texts/de.json'
import es from './texts/es.json'
import fr from './texts/fr.json'
import it from './texts/it.json'
import ja from './texts/ja.json'
import zhHans from './texts/zh-hans.json'

type Texts = Pick<Details, 'displayName' | 'shortDescription' | 'description'>

interface OfferTexts {
  readonly offers: Readonly<Record<string, Texts>>
  readonly categories: Readonly<Record<string, string>>
}

/** The offers themselves are written in English. */
const textsIn: Partial<Record<DisplayLocale, OfferTexts>> = { de, es, fr, it, ja, 'zh-hans': zhHans }

/** What comes with the cloud, as somebody reads it who has chosen this language. */
export const offerIn = <Offer extends Details>(offer: Offer, language: DisplayLocale): Offer => {
  const texts = textsIn[language]
  return texts
    ? {
        ...offer,
        ...texts.offers[offer.name],
        categories: offer.categories?.map((category) => texts.categories[category] ?? category),
      }
    : offer
}
