import {
  columnWidths,
  type Inline,
  inlineText,
  type ListItem,
  type MarkdownBlock,
  textWidth,
} from '../markdown/index.ts'

/** A paragraph on a slide. */
export interface SlideLine {
  readonly kind: 'paragraph' | 'bullet' | 'numbered' | 'heading' | 'quote' | 'code'
  readonly level: number
  readonly inlines: readonly Inline[]
  /** Its number in the list, and that of the first item on this slide. */
  readonly number?: number
  readonly firstNumber?: number
}

export interface SlideTable {
  readonly headers: readonly string[]
  readonly rows: readonly (readonly string[])[]
}

export interface Slide {
  readonly title: readonly Inline[]
  /** The first slide of a presentation, or of a part of it, which has nothing but a few words. */
  readonly isOpening: boolean
  readonly lines: readonly SlideLine[]
  readonly table?: SlideTable
}

/** As many lines of text fit below a title, and as many letters in one of them. */
const MAX_LINES = 13
const LINE_WIDTH = 92
const MAX_ROWS = 11
const MAX_CELL_LINES = 13
/** As many letters of a table stand beside one another. */
const LETTERS_BESIDE = 100

const heightOf = ({ inlines, kind, level }: SlideLine): number => {
  const count = Math.ceil((textWidth(inlineText(inlines)) + 1) / (LINE_WIDTH - level * 6))
  return 0.75 * count + (kind === 'code' ? 0 : 0.25)
}

/** Items behind a break between slides go on with the numbers of their list. */
const withFirstNumbers = (lines: readonly SlideLine[]): SlideLine[] => {
  let first: number | undefined
  return lines.map((line) => {
    if (line.level > 0) return line
    first = line.number === undefined ? undefined : (first ?? line.number)
    return first === undefined ? line : { ...line, firstNumber: first }
  })
}

const numbered = (items: readonly ListItem[], start: number) => {
  let number = start - 1
  return items.map((item) => ({ ...item, number: item.depth === 0 ? ++number : number }))
}

const linesOf = (block: MarkdownBlock): SlideLine[] => {
  switch (block.type) {
    case 'paragraph':
      return [{ kind: 'paragraph', level: 0, inlines: block.inlines }]
    case 'heading':
      return [{ kind: 'heading', level: 0, inlines: block.inlines }]
    case 'blockquote':
      return [{ kind: 'quote', level: 0, inlines: block.inlines }]
    case 'code':
      return block.text.split('\n').map((text) => ({ kind: 'code', level: 0, inlines: [{ text }] }))
    case 'list':
      return numbered(block.items, block.start).map(({ inlines, depth, number }) => ({
        kind: block.ordered ? 'numbered' : 'bullet',
        level: Math.min(8, depth),
        inlines,
        ...(block.ordered && depth === 0 && { number }),
      }))
    default:
      return []
  }
}

/** A paragraph that no slide can hold goes on on the next one. */
const fittingPieces = (line: SlideLine): SlideLine[] => {
  if (heightOf(line) <= MAX_LINES) return [line]
  const words = inlineText(line.inlines).match(/\S+\s*|\s+/g) ?? []
  const pieces: string[] = ['']
  for (const word of words.flatMap((each) => each.match(/.{1,80}/gsu) ?? [])) {
    const last = pieces.at(-1) ?? ''
    if (textWidth(last + word) > (MAX_LINES - 2) * LINE_WIDTH) pieces.push(word)
    else pieces[pieces.length - 1] = last + word
  }
  return pieces.map((text) => ({ ...line, inlines: [{ text }] }))
}

const rowHeight = (row: readonly string[], widths: readonly number[]): number =>
  Math.max(1, ...row.map((cell, column) => Math.ceil(textWidth(cell) / (widths[column] ?? 1))))

/** Rows that one slide can show each. */
const tablePages = ({ headers, rows }: SlideTable): SlideTable[] => {
  const { shares, scale } = columnWidths([headers, ...rows], LETTERS_BESIDE)
  const widths = shares.map((share) => (share * LETTERS_BESIDE) / scale)
  const pages: (readonly string[])[][] = [[]]
  let height = 0
  for (const row of rows) {
    const own = rowHeight(row, widths)
    const page = pages.at(-1) ?? []
    if (page.length > 0 && (page.length >= MAX_ROWS || height + own > MAX_CELL_LINES)) {
      pages.push([row])
      height = own
    } else {
      page.push(row)
      height += own
    }
  }
  return pages.map((page) => ({ headers, rows: page }))
}

/** Every heading of the first two levels begins a slide, and so does whatever doesn't fit on one any more. */
export const planSlides = (blocks: readonly MarkdownBlock[]): Slide[] => {
  const slides: Slide[] = []
  let title: readonly Inline[] = []
  let isOpening = false
  let isTitleShown = true
  let lines: SlideLine[] = []
  const finish = () => {
    if (lines.length > 0 || !isTitleShown)
      slides.push({ title, isOpening: isOpening && lines.length <= 2, lines: withFirstNumbers(lines) })
    isTitleShown = true
    lines = []
  }
  for (const block of blocks) {
    // What follows a table or a full slide under a smaller heading is told best by that one.
    const isFirst = isTitleShown && lines.length === 0 && slides.length > 0
    if (block.type === 'heading' && (block.level <= 2 || isFirst)) {
      finish()
      title = block.inlines
      isOpening = block.level === 1 && slides.length === 0
      isTitleShown = false
    } else if (block.type === 'hr') {
      finish()
    } else if (block.type === 'table') {
      // A line or two above a table say what it is.
      if (lines.length > 2 || isOpening) finish()
      for (const table of tablePages(block)) {
        slides.push({ title, isOpening: false, lines, table })
        lines = []
      }
      isTitleShown = true
    } else
      for (const line of linesOf(block).flatMap(fittingPieces)) {
        const height = lines.reduce((sum, each) => sum + heightOf(each), 0)
        if (lines.length > 0 && height + heightOf(line) > MAX_LINES) {
          finish()
          isOpening = false
        }
        lines.push(line)
      }
  }
  finish()
  return slides.length > 0 ? slides : [{ title, isOpening: true, lines: [] }]
}
