import { largestOf } from '#shared/lib'
import type { OfficePackage, XmlElement } from '../../packages/index.ts'
import { drawnBlock, drawnTextOf } from '../drawn-texts.ts'
import type { BlockKind, DocumentBlock, Piece } from '../editing/document-text.ts'
import { type Fragment, inlinePieces, keepParagraph } from '../editing/inline-pieces.ts'
import { FULL_CELLS, mostKept, PAGE_BREAKS, SEVERAL_LOOKS } from '../editing/too-complex.ts'
import { isOn, RunReader } from './read-runs.ts'
import { WordStyles } from './styles.ts'

const TEXT_BOX = 'a text box'

const locked = (block: DocumentBlock, lock: string): DocumentBlock => ({
  ...block,
  keeps: lock,
  pieces: block.pieces.map((piece) => ({ ...piece, lock: piece.lock ?? lock })),
})

/** A paragraph that is nothing but a line across the page. */
const isRule = (paragraph: XmlElement): boolean => paragraph.at('pPr', 'pBdr', 'bottom') !== undefined

/** What a paragraph would lose of its look if it was made anew, apart from what Markdown can tell. */
const lookToKeep = (paragraph: XmlElement): string | undefined => {
  const runs = paragraph.all('r')
  const hasBreak = runs.some((run) => run.all('br').some((each) => each.attribute('type') === 'page'))
  if (hasBreak || isOn(paragraph.at('pPr', 'pageBreakBefore'))) return PAGE_BREAKS
  const told = ['b', 'bCs', 'i', 'iCs', 'strike', 'lang', 'noProof', 'rFonts', 'rStyle']
  const looks = new Set(
    runs
      .filter((run) => run.child('t'))
      .map((run) => {
        const properties = run.child('rPr')?.children ?? []
        return properties.flatMap(({ name, xml }) => (told.includes(name) ? [] : xml)).join('')
      }),
  )
  // Arrows and ticks come from fonts of their own, and aren't among the texts.
  return looks.size > 1 || runs.some((run) => run.child('sym')) ? SEVERAL_LOOKS : undefined
}

/** Reads the parts of a Word file that hold text. */
export class WordReader {
  /** Headers and footers that say the same as one before: first pages and others have their own. */
  readonly repeated: DocumentBlock[][] = []
  readonly #file: OfficePackage
  readonly #styles: WordStyles
  readonly #notes: { readonly kind: 'footnote' | 'endnote'; readonly id: string }[] = []

  readonly #counts = new Map<string, number[]>()

  constructor(file: OfficePackage) {
    this.#file = file
    this.#styles = new WordStyles(file)
  }

  /** Header, text, notes and footer, as a person reads them. */
  read(): DocumentBlock[] {
    const main = this.#file.mainPart
    const body = this.#file.read(main).child('body')
    if (!body) throw new Error('The file is damaged, or not what its name says.')
    const text = this.#readBlocks(body, main)
    const notes = this.#notes.flatMap(({ kind, id }) => this.#readNote(kind, id))
    return [...this.#readEdges('header'), ...text, ...notes, ...this.#readEdges('footer')]
  }

  /** A file has up to three headers for each of its sections, most of them empty or alike. */
  #readEdges(kind: 'header' | 'footer'): DocumentBlock[] {
    const seen = new Set<string>()
    const parts = this.#file.relationships(this.#file.mainPart).filter((each) => each.kind === kind)
    return parts.flatMap(({ target }) => {
      if (!this.#file.has(target)) return []
      const blocks = this.#readBlocks(this.#file.read(target), target)
      // A number of a page alone says nothing.
      const text = blocks
        .flatMap(({ pieces }) => pieces.map((piece) => (piece.lock ? '' : piece.text)))
        .join('')
      if (!/[\p{L}\p{N}]/u.test(text)) return []
      if (seen.has(text)) {
        this.repeated.push(blocks)
        return []
      }
      seen.add(text)
      return blocks.filter(({ pieces }) => pieces.length > 0)
    })
  }

  #readNote(kind: 'footnote' | 'endnote', id: string): DocumentBlock[] {
    const part = this.#file.related(this.#file.mainPart, `${kind}s`)
    if (!part || !this.#file.has(part)) return []
    const note = this.#file
      .read(part)
      .all(kind)
      .find((each) => each.attribute('id') === id)
    const blocks = note ? this.#readBlocks(note, part) : []
    const mark = { text: `[^${kind === 'endnote' ? 'e' : ''}${id}]: ` }
    return blocks.map((block, index) => ({
      ...block,
      keeps: 'footnotes',
      pieces: index === 0 ? [mark, ...block.pieces] : block.pieces,
    }))
  }

  #readBlocks(parent: XmlElement, part: string): DocumentBlock[] {
    const blocks: DocumentBlock[] = []
    for (const element of parent.children) {
      if (element.name === 'p') {
        for (const block of this.#readParagraph(element, part)) {
          const before = blocks.at(-1)
          if (block.kind === 'code' && before?.kind === 'code')
            blocks[blocks.length - 1] = joinCode(before, block)
          else blocks.push(block)
        }
      } else if (element.name === 'tbl') blocks.push(...this.#readTable(element, part))
      else if (!element.name.endsWith('Pr') && element.name !== 'del') {
        const inside = this.#readBlocks(element, part)
        blocks.push(
          ...(element.name === 'sdt' ? inside.map((block) => ({ keeps: 'form fields', ...block })) : inside),
        )
      }
    }
    return blocks.map((block) =>
      block.kind === 'code' && !block.pieces[0]?.text.startsWith('```')
        ? { ...block, pieces: [{ text: '```\n' }, ...block.pieces, { text: '\n```' }] }
        : block,
    )
  }

  #readRuns(paragraph: XmlElement, part: string): RunReader {
    const links = this.#file.relationships(part)
    const runs = new RunReader(
      (id) => links.find((link) => link.id === id && link.kind === 'hyperlink')?.target,
    )
    runs.read(paragraph)
    this.#notes.push(...runs.notes)
    return runs
  }

  #readParagraph(paragraph: XmlElement, part: string): DocumentBlock[] {
    const properties = paragraph.child('pPr')
    const runs = this.#readRuns(paragraph, part)
    const { fragments } = runs
    const keeps = runs.keeps ?? (properties?.child('sectPr') ? 'sections' : lookToKeep(paragraph))
    const place = { part, elements: [paragraph], ...(keeps && { keeps }) } as const
    const boxes = [
      ...runs.textBoxes.flatMap((box) => this.#readBlocks(box, part).map((block) => locked(block, TEXT_BOX))),
      ...runs.drawn.flatMap((element) =>
        drawnBlock(drawnTextOf(this.#file, part, element), { part, elements: [paragraph] }),
      ),
    ]
    if (!fragments.some(({ text }) => text.trim())) {
      const kind = isRule(paragraph) ? 'rule' : null
      return kind ? [{ kind, pieces: [{ text: '---' }], ...place }, ...boxes] : boxes
    }
    const { kind, level, list = '' } = this.#styles.kindOf(properties)
    const number = kind === 'numbered' ? this.#count(list, level ?? 0) : 0
    return [
      {
        kind,
        pieces: piecesOf({ kind, level, number }, fragments),
        ...place,
        ...(level !== undefined && { level }),
      },
      ...boxes,
    ]
  }

  /** The number of the next item. Those below it begin anew. */
  #count(list: string, level: number): number {
    const counts = this.#counts.get(list) ?? []
    const last = counts[level]
    const number = last === undefined ? this.#styles.firstNumber(list, level) : last + 1
    const next = counts.slice(0, level)
    next[level] = number
    this.#counts.set(list, next)
    return number
  }

  #readTable(table: XmlElement, part: string): DocumentBlock[] {
    const rows = [...table.descendants('tr')]
    const cellsOf = (row: XmlElement) => [...row.descendants('tc')]
    const columns = (cell: XmlElement) => Number(cell.at('tcPr', 'gridSpan')?.attribute('val') ?? 1)
    const width = Math.min(
      100,
      Math.max(1, largestOf(rows.map((row) => cellsOf(row).reduce((sum, cell) => sum + columns(cell), 0)))),
    )
    return rows.map((row, index) => {
      const pieces: Piece[] = [{ text: '|' }]
      const keeps: string[] = []
      let filled = 0
      for (const cell of cellsOf(row)) {
        const paragraphs = [...cell.descendants('p')]
        const runs = paragraphs.map((paragraph) => this.#readRuns(paragraph, part))
        const fragments = runs.flatMap(({ fragments }, at): Fragment[] =>
          at > 0 && fragments.length > 0 ? [{ text: ' ', look: {} }, ...fragments] : fragments,
        )
        keeps.push(
          ...runs.flatMap((each) => each.keeps ?? []),
          ...paragraphs.flatMap((each) => lookToKeep(each) ?? []),
        )
        if (runs.filter((each) => each.fragments.length > 0).length > 1) keeps.push(FULL_CELLS)
        const boxes = runs.flatMap(({ textBoxes }) => textBoxes)
        const boxText = boxes.flatMap((box) => [...box.descendants('t')].map(({ text }) => text)).join(' ')
        const drawn = runs
          .flatMap((each) => each.drawn)
          .map((element) => drawnTextOf(this.#file, part, element))
        const text = [
          ...fragments,
          ...(boxText ? [{ text: ` ${boxText}`, look: {}, lock: TEXT_BOX }] : []),
          ...drawn.flatMap(({ lines, lock }) =>
            lines.length > 0 ? [{ text: ` ${lines.join(', ')}`, look: {}, lock }] : [],
          ),
        ]
        const shown = inlinePieces(text, { isCell: true, isHeading: index === 0 })
        if (shown.length > 0) pieces.push({ text: ' ' }, ...shown)
        pieces.push({ text: ' |'.repeat(Math.min(columns(cell), width)) })
        filled += columns(cell)
      }
      if (filled < width) pieces.push({ text: ' |'.repeat(width - filled) })
      if (index === 0) pieces.push({ text: `\n|${' --- |'.repeat(width)}` })
      return { kind: 'row', pieces, part, elements: [row], ...mostKept(keeps) }
    })
  }
}

/** A program of several lines is as many paragraphs. */
const joinCode = (one: DocumentBlock, next: DocumentBlock): DocumentBlock => ({
  ...one,
  ...next,
  pieces: [...one.pieces, { text: '\n' }, ...next.pieces],
  elements: [...one.elements, ...next.elements],
})

const piecesOf = (
  { kind, level = 0, number }: { kind: BlockKind; level?: number; number: number },
  fragments: readonly Fragment[],
): Piece[] => {
  if (kind === 'code') return fragments.map(({ look: _, ...piece }) => piece)
  const pieces = inlinePieces(fragments, { isHeading: kind === 'heading' })
  if (kind === 'heading') return [{ text: `${'#'.repeat(level)} ` }, ...pieces]
  if (kind === 'quote') return [{ text: '> ' }, ...pieces]
  if (kind === 'bullet') return [{ text: `${'  '.repeat(level)}- ` }, ...pieces]
  if (kind === 'numbered') return [{ text: `${'  '.repeat(level)}${number}. ` }, ...pieces]
  return keepParagraph(pieces)
}
