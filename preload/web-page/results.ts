import type { FoundLink, PageTools } from '#shared/browser'
import { cleaned, visibleText } from './text.ts'

const MOST_ANSWER = 4000
const MOST_SNIPPET = 300
/** Nobody needs more of them, and a page may be made of links. */
const MOST_LINKS = 200
/** So far around a link something may be said of it. */
const MOST_AROUND = 5
/** What stands around a link says something of it when it is longer than the title by so much. */
const LEAST_MORE = 40

const linksIn = (place: ParentNode | null): HTMLAnchorElement[] =>
  place ? [...place.querySelectorAll<HTMLAnchorElement>('a[href]')] : []

const headed = (): HTMLAnchorElement[] =>
  linksIn(document)
    .filter((link) => link.querySelector('h3'))
    .slice(0, MOST_LINKS)

const snippetOf = (link: Element, title: string): string => {
  let around: Element | null = link.closest('div')
  for (let step = 0; around && step < MOST_AROUND; step++) {
    const text = cleaned(visibleText(around))
    if (text.length > title.length + LEAST_MORE)
      return cleaned(title ? text.replaceAll(title, ' ') : text).slice(0, MOST_SNIPPET)
    around = around.parentElement
  }
  return ''
}

const describeLink = (link: HTMLAnchorElement): FoundLink => {
  const title = cleaned(visibleText(link.querySelector('h3')))
  return { url: link.href, title, snippet: snippetOf(link, title) }
}

export const readResults: PageTools['readResults'] = () => {
  const region = document.getElementById('search') ?? document.getElementById('rcnt') ?? document.body
  return { answer: cleaned(visibleText(region)).slice(0, MOST_ANSWER), links: headed().map(describeLink) }
}

export const readResultLinks: PageTools['readResultLinks'] = () => {
  const region = document.getElementById('rso') ?? document.getElementById('search')
  const addressesOf = (links: readonly HTMLAnchorElement[]) => links.map(({ href }) => href)
  return { headed: addressesOf(headed()), all: addressesOf(linksIn(region).slice(0, MOST_LINKS)) }
}
