import type { PageTools } from '#shared/browser'
import { cleaned, readableText } from './text.ts'

const MOST_DESCRIPTION = 2000
/** An article that is shorter only leads to another page. */
const LEAST_ARTICLE = 200

type Fields = Readonly<Record<string, unknown>>

const isFields = (value: unknown): value is Fields => typeof value === 'object' && value !== null

const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? cleaned(String(value)) : ''

/** Everything that a page tells of itself for search engines, one record after the other. */
const recordsIn = (value: unknown, depth = 0): Fields[] => {
  if (depth > 5 || !isFields(value)) return []
  const parts = Array.isArray(value) ? value : [value['@graph'], value.mainEntity, value.offers]
  return [...(Array.isArray(value) ? [] : [value]), ...parts.flatMap((part) => recordsIn(part, depth + 1))]
}

const toldRecords = (): Fields[] =>
  [...document.querySelectorAll('script[type="application/ld+json"]')].flatMap(({ textContent }) => {
    try {
      return recordsIn(JSON.parse(textContent ?? ''))
    } catch {
      return []
    }
  })

/** The first of these elements that holds something. */
const told = (...selectors: string[]): string => {
  for (const selector of selectors) {
    const element = document.querySelector(selector)
    const text = cleaned(element?.getAttribute('content') || element?.textContent || '')
    if (text) return text
  }
  return ''
}

const priceOf = (records: readonly Fields[]): string => {
  const offer = records.find(({ price, lowPrice }) => textOf(price) || textOf(lowPrice))
  const amount =
    textOf(offer?.price) ||
    textOf(offer?.lowPrice) ||
    told('meta[property="product:price:amount"]', 'meta[property="og:price:amount"]', '[itemprop="price"]')
  const currency =
    textOf(offer?.priceCurrency) ||
    told(
      'meta[property="product:price:currency"]',
      'meta[property="og:price:currency"]',
      '[itemprop="priceCurrency"]',
    )
  return amount && /^[\d.,\s]+$/.test(amount) ? cleaned(`${amount} ${currency}`) : amount
}

/** The article that a page is about, which needn't be its first; else whatever it shows. */
const mainText = (): string => {
  const longest = (selector: string): string =>
    [...document.querySelectorAll(selector)]
      .slice(0, 50)
      .map(readableText)
      .reduce((one, other) => (other.length > one.length ? other : one), '')
  const article = longest('article')
  return article.length >= LEAST_ARTICLE
    ? article
    : longest('main, [role="main"]') || readableText(document.body)
}

export const readArticle: PageTools['readArticle'] = () => {
  const records = toldRecords()
  const price = priceOf(records).slice(0, 100)
  const description =
    told('meta[name="description"]', 'meta[property="og:description"]') ||
    textOf(records.find((record) => textOf(record.description))?.description)
  return {
    url: location.href,
    title: cleaned(document.title) || told('meta[property="og:title"]', 'h1'),
    text: mainText(),
    ...(price && { price }),
    ...(description && { description: description.slice(0, MOST_DESCRIPTION) }),
  }
}
