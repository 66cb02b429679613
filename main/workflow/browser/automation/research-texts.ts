import type { ResearchArticle } from '#shared/browser'
import { firstCharacters } from '#shared/lib'

const MOST_DESCRIPTION = 300

/** Everything that was read, one article after the other. */
export const combineArticles = (query: string, articles: readonly ResearchArticle[]): string => {
  const blocks = articles.map(({ title, url, price, text }) =>
    [`# ${title}`, url, ...(price ? [`Price: ${price}`] : []), '', text].join('\n'),
  )
  return `Aggregated research for "${query}"\n\n${blocks.join(`\n\n${'-'.repeat(40)}\n\n`)}`
}

/** Where it was read, in a few lines. */
export const digestArticles = (query: string, articles: readonly ResearchArticle[]): string => {
  if (articles.length === 0) return `No usable content could be extracted for "${query}".`
  const blocks = articles.map(({ title, url, price, description }, index) =>
    [
      `${index + 1}. ${title}`,
      ...(price ? [`Price: ${price}`] : []),
      `URL: ${url}`,
      ...(description ? [firstCharacters(description, MOST_DESCRIPTION)] : []),
    ].join('\n   '),
  )
  return `Search results for "${query}" (${articles.length} source(s)):\n\n${blocks.join('\n\n')}`
}
