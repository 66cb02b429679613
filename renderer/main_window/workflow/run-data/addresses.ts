import { parseJsonContent } from './json-texts.ts'

const ADDRESS = /https?:\/\/[^\s<>()"']+/gi

/** What ends the sentence or the bracket around an address, not the address. */
const PUNCTUATION = '.,;:!?)]}>'

const MOST_ADDRESSES = 10

interface FoundAddress {
  readonly url: string
  readonly index: number
}

function* addressesIn(text: string): Generator<FoundAddress> {
  for (const { 0: match, index } of text.matchAll(ADDRESS)) {
    let end = match.length
    while (PUNCTUATION.includes(match.charAt(end - 1))) end -= 1
    const url = match.slice(0, end)
    if (!url.endsWith('//')) yield { url, index }
  }
}

/** Every text in a value, however deep. */
const textsWithin = (root: unknown): string[] => {
  const texts: string[] = []
  const waiting = [root]
  while (waiting.length > 0) {
    const value = waiting.pop()
    if (typeof value === 'string') texts.push(value)
    else if (typeof value === 'object' && value !== null)
      for (const inner of Object.values(value).reverse()) waiting.push(inner)
  }
  return texts
}

/** The pages that a tool's result names, each once. */
export const extractResultUrls = (text: string): string[] => {
  const json = parseJsonContent(text)
  const found = new Map<string, string>()
  for (const { url } of addressesIn(json ? textsWithin(json).join('\n') : text)) {
    const name = url.toLowerCase().replace(/\/$/, '')
    if (!found.has(name)) found.set(name, url)
    if (found.size === MOST_ADDRESSES) break
  }
  return [...found.values()]
}

export interface TextSegment {
  readonly text: string
  /** Set when the text is an address. */
  readonly url?: string
}

/** Tells the addresses in a text from what stands around them. */
export const splitUrls = (text: string): TextSegment[] => {
  const segments: TextSegment[] = []
  let from = 0
  for (const { url, index } of addressesIn(text)) {
    if (index > from) segments.push({ text: text.slice(from, index) })
    segments.push({ text: url, url })
    from = index + url.length
  }
  if (from < text.length) segments.push({ text: text.slice(from) })
  return segments
}

/** Short enough for a link: "example.com/prices". */
export const urlLabel = (url: string): string => {
  if (!URL.canParse(url)) return url
  const { host, pathname } = new URL(url)
  return host.replace(/^www\./, '') + (pathname === '/' ? '' : pathname)
}

/** The same, but of a search what was looked for. */
export const pageLabel = (url: string): string => {
  if (!URL.canParse(url)) return url
  const { host, pathname, searchParams } = new URL(url)
  const query = pathname === '/search' && searchParams.get('q')?.trim()
  return query ? `${host.replace(/^www\./, '')}: ${query}` : urlLabel(url)
}
