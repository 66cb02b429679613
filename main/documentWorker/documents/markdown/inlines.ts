import { decodeHtmlEntities } from '#shared/lib'

/** A piece of a line of text that looks the same throughout. */
export interface Inline {
  readonly text: string
  readonly isBold?: boolean
  readonly isItalic?: boolean
  readonly isStruck?: boolean
  readonly isCode?: boolean
  /** Where it leads. */
  readonly link?: string
}

/** Whether a link can be followed from a document, which may be opened anywhere. */
export const canBeFollowed = (link: string | undefined): link is string =>
  link !== undefined && /^(?:https?:\/\/|mailto:)/i.test(link)

type Mark = 'isBold' | 'isItalic' | 'isStruck'

const marks: Readonly<Record<string, readonly Mark[]>> = {
  '***': ['isBold', 'isItalic'],
  ___: ['isBold', 'isItalic'],
  '**': ['isBold'],
  __: ['isBold'],
  '~~': ['isStruck'],
  '*': ['isItalic'],
  _: ['isItalic'],
}

/** In this order: an escaped sign, a line break, code, a picture or a link, an address, what makes text bold or the like, the name of a sign. */
const special =
  /\\([!-/:-@[-`{-~])|(<br\s?\/?>)|(?<!`)(`{1,3})(?!`)([^`]+)\3(?!`)|(!?)\[((?:[^[\]\\]|\\.){0,2000})\]\(<?([^()\s<>]{0,2000}(?:\([^()\s]{0,200}\)[^()\s<>]{0,200})?)>?(?: "[^"]{0,200}")?\)|<((?:https?:\/\/|mailto:)[^<>\s]{1,2000})>|\*{2,3}|(?<!\d)\*|\*(?!\d)|~~|(?<![_\p{L}\p{N}])_{1,3}(?=[^\s_])|(?<=[^\s_])_{1,3}(?![_\p{L}\p{N}])|(&(?:#\d{1,7}|#[xX][\da-fA-F]{1,6}|[A-Za-z]{2,8}\d{0,2});)/gu

interface Opening {
  delimiter: string
  /** Of the piece that holds the delimiter. */
  readonly index: number
}

/** Splits a text where its look changes. What opens and never closes stays as it is written. */
export const parseInlines = (source: string): Inline[] => {
  const pieces: Inline[] = []
  const open: Opening[] = []
  const add = (text: string, look: Omit<Inline, 'text'> = {}) => {
    if (text) pieces.push({ text, ...look })
  }
  /** From the opening on, all of it looks like this. */
  const mark = ({ index }: Opening, delimiter: string) => {
    const look = Object.fromEntries((marks[delimiter] ?? []).map((name) => [name, true]))
    for (let inside = index + 1; inside < pieces.length; inside++)
      pieces[inside] = { ...(pieces[inside] as Inline), ...look }
  }
  const close = (delimiter: string): boolean => {
    const last = open.at(-1)
    if (last && last.index < pieces.length - 1 && last.delimiter !== delimiter) {
      // Two may begin together and end apart, or the other way round.
      const isPart = last.delimiter.startsWith(delimiter) && last.delimiter.length === 3
      const isSum = delimiter.length === 3 && delimiter.startsWith(last.delimiter)
      const rest = '***'
        .slice(Math.min(last.delimiter.length, delimiter.length))
        .replaceAll('*', delimiter.charAt(0))
      if (isPart) {
        mark(last, delimiter)
        last.delimiter = rest
        pieces[last.index] = { text: rest }
        return true
      }
      if (isSum && open.at(-2)?.delimiter === rest) return close(last.delimiter) && close(rest)
    }
    const at = open.findLastIndex((opening) => opening.delimiter === delimiter)
    const opening = open[at]
    if (!opening || opening.index === pieces.length - 1) return false
    open.splice(at)
    mark(opening, delimiter)
    pieces[opening.index] = { text: '' }
    return true
  }
  let end = 0
  for (const match of source.matchAll(special)) {
    const [whole, escaped, lineBreak, , code, picture, label, address, plainAddress, sign] = match
    add(source.slice(end, match.index))
    end = match.index + whole.length
    if (escaped) add(escaped)
    else if (lineBreak) add('\n')
    else if (sign) add(decodeHtmlEntities(sign))
    // Code that goes on in the next line is still one line.
    else if (code !== undefined) add(code.replaceAll('\n', ' '), { isCode: true })
    else if (plainAddress) add(plainAddress.replace(/^mailto:/, ''), { link: plainAddress })
    else if (label !== undefined) {
      // A picture can't be shown, but what it is called may matter.
      if (picture || !address) add(inlineText(parseInlines(label)))
      else for (const { text, ...look } of parseInlines(label)) add(text, { ...look, link: address })
    } else {
      const canClose = /\S/.test(source.charAt(match.index - 1))
      const canOpen = /\S/.test(source.charAt(end))
      if (canClose && close(whole)) continue
      const { delimiter: last = whole } = open.at(-1) ?? {}
      // One look may end where the next one begins.
      const isBoth = whole.length === 3 && canClose && canOpen && whole.startsWith(last) && close(last)
      const delimiter = isBoth ? whole.slice(last.length) : whole
      if (canOpen && !open.some((opening) => opening.delimiter === delimiter))
        open.push({ delimiter, index: pieces.length })
      pieces.push({ text: delimiter })
    }
  }
  add(source.slice(end))
  return merged(pieces)
}

const lookOf = ({ text: _, ...look }: Inline): string => JSON.stringify(look)

const merged = (pieces: readonly Inline[]): Inline[] => {
  const result: Inline[] = []
  let texts: string[] = []
  let look = ''
  const finish = () => {
    const last = result.pop()
    if (last) result.push({ ...last, text: texts.join('') })
  }
  for (const piece of pieces) {
    if (!piece.text) continue
    if (result.length > 0 && lookOf(piece) === look) texts.push(piece.text)
    else {
      finish()
      result.push(piece)
      texts = [piece.text]
      look = lookOf(piece)
    }
  }
  finish()
  return result
}

export const inlineText = (inlines: readonly Inline[]): string => inlines.map(({ text }) => text).join('')

/** Signs that may mean something in Markdown. */
export const specialSign = /[\\`*_~[\]<]|&(?=#?\w{1,10};)/

/** What a text has to be written as, so that it reads the same in Markdown. */
export const plainMarkdown = (text: string): string =>
  isPlainText(text) ? text : text.replace(new RegExp(specialSign, 'g'), '\\$&')

/** Whether a text has nothing in it that Markdown would take for more than text. */
export const isPlainText = (text: string): boolean => {
  const inlines = parseInlines(text)
  return (
    inlines.length === 0 ||
    (inlines.length === 1 && lookOf(inlines[0] as Inline) === '{}' && inlines[0]?.text === text)
  )
}
