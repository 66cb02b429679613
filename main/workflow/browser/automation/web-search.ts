import { createLogger } from '#main/node'
import type { OpenedPage, PageTools, ResearchArticle, ResearchResult, WebSearchAnswer } from '#shared/browser'
import { type Clock, messageOf, wait } from '#shared/lib'
import type { OpenOptions } from './browser-automation-service.ts'
import { combineArticles, digestArticles } from './research-texts.ts'
import type { SearchEngine } from './search-engine.ts'

const logger = createLogger('[BrowserAutomation]')

/** Much of a page comes only after it has loaded. */
const SETTLE_MS = 1200
const RESEARCH_LOAD_MS = 25_000
const LINKS_LIMIT_MS = 12_000
const LOOK_EVERY_MS = 400
const MOST_SOURCES = 5
const MOST_ARTICLE_TEXT = 12_000

const botCheck =
  /unusual traffic|not a robot|before you continue|verify (?:that )?you(?:['’]?re| are) (?:a )?human/i

interface Parts {
  readonly engine: SearchEngine
  readonly clock: Clock
  readonly open: (url: string, options: OpenOptions) => Promise<OpenedPage>
  /** Fails for a page that may not be read. */
  readonly checkRead: (url: string, options: OpenOptions) => Promise<void>
  readonly use: <Name extends keyof PageTools>(
    tabId: string,
    name: Name,
    ...args: Parameters<PageTools[Name]>
  ) => Promise<ReturnType<PageTools[Name]>>
}

const unreachable = (problem: string): string => `The search engine could not be reached (${problem}).`

/** Looks things up with the search engine, in tabs that stay open for the person. */
export class WebSearch {
  readonly #parts: Parts

  constructor(parts: Parts) {
    this.#parts = parts
  }

  /** What the page of results says. Fails when the engine has shown something else in its place. */
  async answer(query: string, options: OpenOptions = {}): Promise<WebSearchAnswer> {
    const { engine, clock, open, use } = this.#parts
    const { tabId, problem } = await open(engine.resultsPageFor(query), options)
    if (problem) throw new Error(unreachable(problem))
    await wait(clock, SETTLE_MS, options.signal)
    const { answer, links } = await use(tabId, 'readResults')
    const sources = new Map<string, WebSearchAnswer['sources'][number]>()
    for (const { url: link, title, snippet } of links) {
      const url = engine.resultOf(link)
      if (url !== null && !sources.has(url)) sources.set(url, { title, url, snippet })
    }
    const refusal = sources.size === 0 && this.#findInterstitial(await use(tabId, 'describe'))
    if (refusal) throw new Error(refusal)
    return { query, answer, sources: [...sources.values()].slice(0, MOST_SOURCES) }
  }

  /** Reads so many of the pages that the engine finds. One that can't be read costs only itself. */
  async research(query: string, count: number, given: OpenOptions = {}): Promise<ResearchResult> {
    const { engine, open } = this.#parts
    const { signal } = given
    const options = { ...given, timeoutMs: RESEARCH_LOAD_MS }
    const { tabId, problem } = await open(engine.resultsPageFor(query), options)
    const links = problem ? [] : await this.#waitForSearchResultLinks(tabId, Math.max(1, count), signal)
    let diagnostic: string | undefined
    if (links.length === 0) {
      diagnostic = problem ? unreachable(problem) : await this.#describeUnusableSearchPage(tabId)
      logger.warn('A search has no result links:', diagnostic)
    }
    const articles: ResearchArticle[] = []
    const unread: string[] = []
    for (const link of links) {
      try {
        articles.push(await this.#readArticle(link, options))
      } catch (error) {
        signal?.throwIfAborted()
        logger.warn('A page that a search found can’t be read:', messageOf(error))
        unread.push(link)
      }
    }
    if (!diagnostic && articles.length === 0 && unread.length > 0)
      diagnostic = `Found ${unread.length} result link(s) but none could be read: ${unread.join(', ')}`
    return {
      query,
      articles,
      combined: combineArticles(query, articles),
      digest: digestArticles(query, articles),
      ...(diagnostic && { diagnostic }),
    }
  }

  async #readArticle(link: string, options: OpenOptions): Promise<ResearchArticle> {
    const { engine, clock, open, checkRead, use } = this.#parts
    const { tabId, url, problem, leadsHome } = await open(link, options)
    if (problem) throw new Error(problem)
    if (leadsHome) throw new Error(`${url} lies in the home network`)
    await wait(clock, SETTLE_MS, options.signal)
    const article = await use(tabId, 'readArticle')
    await checkRead(article.url, options)
    if (engine.isOwnPage(article.url))
      throw new Error(`Redirect did not resolve away from Google (${article.url})`)
    if (!article.text) throw new Error('It shows no text')
    return { ...article, text: article.text.slice(0, MOST_ARTICLE_TEXT) }
  }

  /** Empty when none have come after a while. */
  async #waitForSearchResultLinks(tabId: string, count: number, signal?: AbortSignal): Promise<string[]> {
    const { engine, clock, use } = this.#parts
    const end = clock.now() + LINKS_LIMIT_MS
    for (;;) {
      try {
        const { headed, all } = await use(tabId, 'readResultLinks')
        const results = engine.resultsOf(headed, count)
        const found = results.length > 0 ? results : engine.resultsOf(all, count)
        if (found.length > 0) return found
      } catch (error) {
        logger.debug('The results could not be read yet:', messageOf(error))
      }
      if (clock.now() >= end) return []
      await wait(clock, LOOK_EVERY_MS, signal)
    }
  }

  /** What the engine shows before any results, if it does. */
  #findInterstitial({ url, text }: ReturnType<PageTools['describe']>): string | null {
    if (this.#parts.engine.isInterstitial(url))
      return `Google served an interstitial instead of results (${url}).`
    return botCheck.test(text)
      ? `Google served a consent or bot-check page instead of results (${url}).`
      : null
  }

  async #describeUnusableSearchPage(tabId: string): Promise<string> {
    try {
      const page = await this.#parts.use(tabId, 'describe')
      const { url, title, text } = page
      const which = `(url=${url}, title="${title}")`
      return (
        this.#findInterstitial(page) ??
        (text
          ? `The results page loaded ${which} but contained no result links.`
          : `The results page produced no text ${which} — it had most likely not rendered.`)
      )
    } catch (error) {
      return `The results page could not be inspected: ${messageOf(error)}`
    }
  }
}
