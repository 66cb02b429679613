import type { ElementAction, PageElement, PageMarkup, PageText, ResearchArticle } from './records.ts'

/** A link in a page of search results, as it stands there. */
export interface FoundLink {
  readonly url: string
  readonly title: string
  /** The words about the page; empty when there are none. */
  readonly snippet: string
}

/** What Norvanta does inside a page of its browser. Only plain values go in and come out. */
export interface PageTools {
  /** The main text. */
  readText(): Omit<PageText, 'tabId'>
  /** Reads the text that somebody has marked in the page, also in a field. */
  readSelection(): string
  readMarkup(): Omit<PageMarkup, 'tabId'>
  /** The main text, with what the page tells of itself. */
  readArticle(): ResearchArticle
  readElements(): readonly PageElement[]
  click(selector: string): ElementAction
  type(selector: string, text: string, submit: boolean): ElementAction
  /** Reads a page of search results: its answer, and its links with a heading. */
  readResults(): { readonly answer: string; readonly links: readonly FoundLink[] }
  /** Addresses in a page of search results: of links with a heading, and of all among the results. */
  readResultLinks(): { readonly headed: readonly string[]; readonly all: readonly string[] }
  /** The beginning of what it says, in one line. */
  describe(): Omit<PageText, 'tabId'>
}
