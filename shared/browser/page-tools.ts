import type { ElementAction, PageElement, PageMarkup, PageText, ResearchArticle } from './records.ts'

/** A link in a page of search results, as it stands there. */
export interface FoundLink {
  readonly url: string
  readonly title: string
  /** What is said of it; empty when nothing is. */
  readonly snippet: string
}

/** What Norvanta does inside a page of its browser. Only plain values go in and come out. */
export interface PageTools {
  /** The main text. */
  readText(): Omit<PageText, 'tabId'>
  /** What somebody has marked in it, also in a field. */
  readSelection(): string
  readMarkup(): Omit<PageMarkup, 'tabId'>
  /** The main text, with what the page tells of itself. */
  readArticle(): ResearchArticle
  readElements(): readonly PageElement[]
  click(selector: string): ElementAction
  type(selector: string, text: string, submit: boolean): ElementAction
  /** What a page of search results says, and its links with a heading. */
  readResults(): { readonly answer: string; readonly links: readonly FoundLink[] }
  /** Addresses in a page of search results: of links with a heading, and of all among the results. */
  readResultLinks(): { readonly headed: readonly string[]; readonly all: readonly string[] }
  /** The beginning of what it says, in one line. */
  describe(): Omit<PageText, 'tabId'>
}
