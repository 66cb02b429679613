/** What is told of an article without its text. */
export interface HelpArticleSummary {
  readonly id: string
  readonly title: string
  readonly summary: string
  /** Words and phrases by which people look for it. */
  readonly keywords: readonly string[]
  /** Guided tours that show what it is about, by their keys. */
  readonly tours: readonly string[]
  /** Help actions, by their ids. */
  readonly actions: readonly string[]
  /** Its place in the list of all articles, from the lowest. */
  readonly order: number
  /** The language in which it is written, which may be English where another one was asked for. */
  readonly locale: string
}

export interface HelpArticle extends HelpArticleSummary {
  /** In Markdown. */
  readonly body: string
}

export interface HelpSection {
  /** Empty for the text before the first heading. */
  readonly heading: string
  readonly text: string
}

export interface HelpSearchResult {
  readonly article: HelpArticleSummary
  readonly score: number
  /** The part of the article that answers best. */
  readonly section: HelpSection
  /** A word of the search names what the article is about. */
  readonly strong: boolean
  /** How much of the search the article speaks of, from 0 to 1. */
  readonly coverage: number
}
