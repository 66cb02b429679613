import { type Inline, isPlainText, specialSign } from '../markdown/index.ts'
import type { Piece } from './document-text.ts'

export type Look = Omit<Inline, 'text'>

/** A text of the document as it looks there. */
export interface Fragment extends Piece {
  readonly look: Look
}

const signs = [
  ['isBold', '**'],
  ['isItalic', '*'],
  ['isStruck', '~~'],
  ['isCode', '`'],
] as const
type Mark = (typeof signs)[number][0]
const signOf = (mark: Mark): string => signs.find(([name]) => name === mark)?.[1] ?? ''

/** Cuts a piece in two; both still know where they come from. */
const cut = <Any extends Piece>(piece: Any, at: number): readonly [Any, Any] => {
  const { source } = piece
  return [
    { ...piece, text: piece.text.slice(0, at) },
    {
      ...piece,
      text: piece.text.slice(at),
      ...(source && { source: { ...source, offset: source.offset + at } }),
    },
  ]
}

/** Puts a backslash ahead of signs that would be taken for Markdown. */
const escaped = <Any extends Piece>(piece: Any, special: RegExp): Any[] => {
  const pieces: Any[] = []
  let rest = piece
  for (;;) {
    const at = rest.text.search(special)
    if (at < 0) break
    const [before, behind] = cut(rest, at)
    const [sign, after] = cut(behind, 1)
    const { source: _, ...backslash } = { ...piece, text: '\\' }
    pieces.push(before, backslash as Any, sign)
    rest = after
  }
  return [...pieces, rest].filter(({ text }) => text)
}

/** Blanks at the edge of a bold word aren't bold for Markdown: they take on what both sides have in common. */
const withPlainEdges = (fragments: readonly Fragment[]): Fragment[] => {
  const parts = fragments.flatMap((fragment) => {
    const lead = /^\s*/.exec(fragment.text)?.[0].length ?? 0
    const [before, rest] = cut(fragment, lead)
    const [inside, after] = cut(rest, rest.text.trimEnd().length)
    return [before, inside, after].filter(({ text }) => text)
  })
  const seen = (index: number, step: number): Look => {
    let at = index
    while (parts[at] && !parts[at]?.text.trim()) at += step
    return parts[at]?.look ?? {}
  }
  return parts.map((part, index) => {
    if (part.text.trim()) return part
    const [before, after] = [seen(index, -1), seen(index, 1)]
    const shared = Object.entries(before).filter(([name, value]) => after[name as keyof Look] === value)
    return { ...part, look: Object.fromEntries(shared) }
  })
}

export interface InlineOptions {
  /** In a heading bold letters are nothing special. */
  readonly isHeading?: boolean
  readonly isCell?: boolean
}

/** What a line of text is in Markdown. */
export const inlinePieces = (
  fragments: readonly Fragment[],
  { isHeading = false, isCell = false }: InlineOptions = {},
): Piece[] => {
  const plain = fragments.map(({ text }) => text).join('')
  let texts = withPlainEdges(fragments)
  const hasLooks = fragments.some(({ look }) => Object.keys(look).length > 0)
  if (!isPlainText(plain) || (hasLooks && /[\\*_~`]/.test(plain)))
    texts = texts.flatMap((text) => (text.look.isCode ? [text] : escaped(text, specialSign)))
  if (isCell)
    texts = texts.flatMap((text) => escaped({ ...text, text: text.text.replaceAll('\n', ' ') }, /\|/))

  const pieces: Piece[] = []
  let open: Mark[] = []
  let link: string | undefined
  const closeDownTo = (count: number) => {
    for (const mark of open.slice(count).reverse()) pieces.push({ text: signOf(mark) })
    open = open.slice(0, count)
  }
  const closeLink = () => {
    if (link !== undefined) pieces.push({ text: `](${link})` })
    link = undefined
  }
  for (const { look, ...piece } of texts) {
    const wanted = signs.flatMap(([mark]) => (look[mark] && !(isHeading && mark === 'isBold') ? [mark] : []))
    if (look.link !== link) {
      closeDownTo(0)
      closeLink()
      if (look.link !== undefined) pieces.push({ text: '[' })
      link = look.link
    }
    const firstToClose = open.findIndex((mark) => !wanted.includes(mark))
    if (firstToClose >= 0) closeDownTo(firstToClose)
    for (const mark of wanted)
      if (!open.includes(mark)) {
        pieces.push({ text: signOf(mark) })
        open.push(mark)
      }
    pieces.push(piece)
  }
  closeDownTo(0)
  closeLink()
  return pieces.filter(({ text }) => text)
}

const blockStart = /^(?:#{1,6}\s|[-*+]\s|>|```|~~~|(?:-{3,}|\*{3,}|_{3,})$)/
const numberStart = /^\d+(?=[.)]\s)/

/** Keeps a paragraph one that begins like a heading, an item of a list or the like. */
export const keepParagraph = (pieces: readonly Piece[]): Piece[] => {
  const text = pieces.map((piece) => piece.text).join('')
  const at = blockStart.test(text) ? 0 : (numberStart.exec(text)?.[0].length ?? -1)
  // A sign of Markdown stands there on purpose.
  if (at < 0 || (at === 0 && !pieces[0]?.source)) return [...pieces]
  let position = 0
  return pieces.flatMap((piece) => {
    const inside = at - position
    position += piece.text.length
    if (inside < 0 || inside >= piece.text.length) return [piece]
    const [before, after] = cut(piece, inside)
    return [before, { text: '\\' }, after].filter((part) => part.text)
  })
}
