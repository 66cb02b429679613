import { html, Markup, type Reply } from '../http/index.ts'
import type { Article } from './articles.ts'

const style = new Markup(`<style>
:root { color-scheme: light dark; font: 1rem/1.6 system-ui, sans-serif }
body { max-width: 44rem; margin: 2rem auto; padding: 0 1rem }
form { display: flex; gap: .5rem; margin-bottom: 2rem }
input { flex: 1; min-width: 0 }
input, button { font: inherit; padding: .5rem 1rem }
h3 { margin: 0; font-size: 1.2rem }
.result { margin: 1.5rem 0 }
</style>`)

export const page = (title: string, body: Markup, headers: Reply['headers'] = {}): Reply => ({
  status: 200,
  headers: { 'Content-Type': 'text/html; charset=utf-8', 'Cache-Control': 'no-store', ...headers },
  body: html`<!doctype html><html lang="en"><meta charset="utf-8"><title>${title}</title>${style}${body}</html>`
    .text,
})

export const joined = (parts: readonly Markup[]): Markup =>
  new Markup(parts.map(({ text }) => text).join('\n'))

/** One entry in a page of results. */
export interface Result {
  readonly href: string
  readonly title: string
  readonly description: string
}

export const resultsPage = (query: string, results: readonly Result[], hint: string): Reply => {
  const entries = results.map(
    ({ href, title, description }) =>
      html`<div class="result"><div><a href="${href}"><h3>${title}</h3></a></div><div>${description}</div></div>`,
  )
  const none = html`<p>Nothing was found for "${query}". ${hint}</p>`
  return page(
    `${query} – Practice search`,
    html`<form action="/search" role="search">
      <input name="q" aria-label="Search" value="${query}"><button>Search</button>
    </form>
    <main id="search"><div id="rso">${results.length > 0 ? joined(entries) : none}</div></main>`,
  )
}

export const articlePage = ({ title, description, price, paragraphs }: Article): Reply => {
  const cost =
    price &&
    html`<meta property="product:price:amount" content="${price.amount}">
      <meta property="product:price:currency" content="${price.currency}">`
  return page(
    title,
    html`<meta name="description" content="${description}">${cost}
    <nav><a href="/practice-web">All pages</a></nav>
    <article><h1>${title}</h1>${joined(paragraphs.map((text) => html`<p>${text}</p>`))}</article>
    <footer>Written for practice.</footer>`,
  )
}
