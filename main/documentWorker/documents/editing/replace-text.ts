import {
  changeXml,
  encodeXml,
  type OfficePackage,
  type XmlChange,
  type XmlElement,
} from '../../packages/index.ts'
import { inlineText, isPlainText, parseInlines } from '../markdown/index.ts'
import { type DocumentBlock, DocumentText, type Piece, type PlacedPiece, textOf } from './document-text.ts'
import { type Found, findText } from './find-text.ts'
import { changedWords, type TextChange } from './word-changes.ts'

/** What can't be changed without a loss, as a noun phrase for the model. */
export class TooComplexError extends Error {}

/** Makes new paragraphs or rows in the look of those around them. */
export type RenderBlocks = (markdown: string, beside: DocumentBlock) => string

export interface ReplaceOutcome {
  readonly count: number
  /** Only one was to be replaced, so none was. */
  readonly isAmbiguous?: boolean
}

const isText = (text: string): boolean => !text.includes('\n') && isPlainText(text)

/** The words that differ, line by line where the lines are as many as before. */
const changesOf = ({ text: before, placeOf }: Found, after: string): TextChange[] => {
  const [old, fresh] = [before.split('\n'), after.split('\n')]
  if (old.length !== fresh.length) return [{ ...placeOf(0, before.length), text: after }]
  let at = 0
  return old.flatMap((line, index) => {
    const from = at
    at += line.length + 1
    return changedWords(line, fresh[index] ?? '').map(({ start, end, text }) => ({
      ...placeOf(from + start, from + end),
      text,
    }))
  })
}

interface NodeChange extends TextChange {
  readonly node: XmlElement
}

/** Changes of the texts in a document, which leave everything else in its file as it was. */
export class DocumentEditor {
  readonly #file: OfficePackage
  readonly #text: DocumentText
  readonly #render: RenderBlocks
  readonly #changes = new Map<string, XmlChange[]>()

  constructor(file: OfficePackage, blocks: readonly DocumentBlock[], render: RenderBlocks) {
    this.#file = file
    this.#text = new DocumentText(blocks)
    this.#render = render
  }

  /** Throws a `TooComplexError`, and changes nothing then. */
  replace(find: string, replacement: string, isEvery: boolean): ReplaceOutcome {
    const found = findText(this.#text, find)
    if (found.length === 0) return { count: 0 }
    if (found.length > 1 && !isEvery) return { count: found.length, isAmbiguous: true }
    const changes = found.flatMap((each) => changesOf(each, replacement))
    const small = changes.map((change) => this.#nodeChanges(change))
    const regions = this.#regions(changes.filter((_, index) => small[index] === null))
    const isInRegion = ({ start }: TextChange) =>
      regions.some(({ first, last }) => start >= this.#startOf(first) && start <= this.#text.endOf(last))
    const alone = changes.flatMap((change, index) => (isInRegion(change) ? [] : (small[index] ?? [])))
    this.#changeNodes(alone)
    for (const { first, last } of regions)
      this.#changeBlocks(
        first,
        last,
        changes.filter(({ start }) => start >= this.#startOf(first) && start <= this.#text.endOf(last)),
      )
    for (const [part, list] of this.#changes)
      this.#file.write(part, changeXml(this.#file.read(part).source, list))
    return { count: found.length }
  }

  #startOf(block: number): number {
    return this.#text.starts[block] ?? 0
  }

  /** None when more changes than words within one paragraph. */
  #nodeChanges({ start, end, text }: TextChange): NodeChange[] | null {
    if (!isText(text)) return null
    const touched = this.#piecesIn(start, end)
    const lock = touched.find((piece) => piece.lock)?.lock
    if (lock) throw new TooComplexError(lock)
    if (touched.some(({ source }) => !source)) return null
    const [covered, blocks] = [
      touched.reduce((sum, piece) => sum + lengthIn(piece, start, end), 0),
      new Set(touched.map(({ block }) => block)),
    ]
    if (covered < end - start || blocks.size > 1) return null
    const fresh = inlineText(parseInlines(text))
    if (touched.length === 0) return this.#insertion(start, fresh)
    return touched.map((piece, index) => ({
      ...rangeIn(piece, start, end),
      node: (piece.source as NonNullable<Piece['source']>).node,
      text: index === 0 ? fresh : '',
    }))
  }

  /** Goes on as the text before it looks, or else as the one behind. */
  #insertion(at: number, text: string): NodeChange[] | null {
    const { pieces } = this.#text
    const before = pieces.find(
      (piece) => piece.source && piece.start < at && piece.start + piece.text.length === at,
    )
    const inside = pieces.find((piece) => piece.start < at && piece.start + piece.text.length > at)
    const behind = pieces.find((piece) => piece.source && piece.start === at)
    const piece = inside ?? before ?? behind
    if (piece?.lock) throw new TooComplexError(piece.lock)
    if (!piece?.source) return null
    const { node, offset } = piece.source
    const place = offset + at - piece.start
    return [{ node, start: place, end: place, text }]
  }

  #piecesIn(start: number, end: number): PlacedPiece[] {
    return this.#text.pieces.filter((piece) => piece.start < end && piece.start + piece.text.length > start)
  }

  #changeNodes(changes: readonly NodeChange[]): void {
    const byNode = new Map<XmlElement, TextChange[]>()
    for (const { node, ...change } of changes) byNode.set(node, [...(byNode.get(node) ?? []), change])
    for (const [node, list] of byNode) {
      const text = changeXml(
        node.text,
        list.map(({ start, end, text: xml }) => ({ start, end, xml })),
      )
      this.#note(node, `${openingOf(node, text)}${encodeXml(text)}</${node.fullName}>`)
    }
  }

  #note({ source, start, end }: XmlElement, xml: string): void {
    const part = this.#text.blocks.find((block) => block.elements[0].source === source)?.part ?? ''
    this.#changes.set(part, [...(this.#changes.get(part) ?? []), { start, end, xml }])
  }

  /** The blocks around each change, with those joined that touch. */
  #regions(changes: readonly TextChange[]): { first: number; last: number }[] {
    const regions: { first: number; last: number }[] = []
    for (const { start, end } of changes.toSorted((one, other) => one.start - other.start)) {
      const first = Math.max(
        0,
        this.#text.blocks.findIndex((_, index) => this.#text.endOf(index) >= start),
      )
      const last = this.#text.starts.findLastIndex((from) => from <= end)
      const before = regions.at(-1)
      if (before && before.last >= first) before.last = Math.max(before.last, last)
      else regions.push({ first, last: Math.max(first, last) })
    }
    return regions
  }

  /** Only blocks that read differently now are made anew. */
  #changeBlocks(first: number, last: number, changes: readonly TextChange[]): void {
    const from = this.#startOf(first)
    let text = changeXml(
      this.#text.markdown.slice(from, this.#text.endOf(last)),
      changes.map(({ start, end, text: xml }) => ({ start: start - from, end: end - from, xml })),
    ).trimEnd()
    const old = this.#text.blocks.slice(first, last + 1)
    let [before, behind] = [this.#text.blocks[first - 1], this.#text.blocks[last + 1]]
    for (let block = old[0]; block; block = old[0]) {
      const own = textOf(block)
      if (text !== own && !text.startsWith(`${own}\n`)) break
      text = text.slice(own.length).replace(/^\n+/, '')
      before = old.shift()
    }
    for (let block = old.at(-1); block; block = old.at(-1)) {
      const own = textOf(block)
      if (text !== own && !text.endsWith(`\n${own}`)) break
      text = text.slice(0, text.length - own.length).trimEnd()
      behind = old.pop()
    }
    const lost = old.find(({ keeps }) => keeps)?.keeps
    if (lost) throw new TooComplexError(lost)
    this.#replaceBlocks(old, text, before, behind)
  }

  #replaceBlocks(
    old: readonly DocumentBlock[],
    text: string,
    before: DocumentBlock | undefined,
    behind: DocumentBlock | undefined,
  ): void {
    const [gone, ...others] = old.flatMap(({ elements }) => elements)
    const isRows = text.split('\n').every((line) => line.trim().startsWith('|'))
    if (!gone) {
      if (!text) return
      const beside = before ?? behind
      if (!beside) throw new TooComplexError('no text to go by')
      const element = before ? beside.elements.at(-1) : beside.elements[0]
      const place = placeBeside(element as XmlElement, beside.kind === 'row' && !isRows)
      const at = before ? place.end : place.start
      this.#insert(beside.part, at, this.#render(text, beside))
      return
    }
    const elements = [gone, ...others]
    const table = tableOf(gone)
    const hasRows = old.some(({ kind }) => kind === 'row')
    const isWholeTable = hasRows && table !== null && elements.length === [...table.descendants('tr')].length
    if (elements.some(({ parent }) => parent !== gone.parent) || (hasRows && !isRows && !isWholeTable))
      throw new TooComplexError('a table or a frame')
    const beside = old[0] as DocumentBlock
    const xml = text ? this.#render(text, beside) : ''
    if (!text && !hasRows && isLastParagraph(elements))
      throw new TooComplexError('a cell or a frame that needs its text')
    if (isWholeTable && !isRows) this.#note(table, xml)
    else if (isWholeTable && !text) this.#note(table, '')
    else {
      this.#note(gone, xml)
      for (const element of others) this.#note(element, '')
    }
  }

  #insert(part: string, at: number, xml: string): void {
    this.#changes.set(part, [...(this.#changes.get(part) ?? []), { start: at, end: at, xml }])
  }
}

/** The element's own start tag. Word drops blanks at the edges of a text that isn't marked to keep them. */
const openingOf = ({ source, start, innerStart, fullName }: XmlElement, text: string): string => {
  const tag = source.slice(start, innerStart).replace(/\s*\/>$/, '>')
  const isMarked = text.trim() === text || fullName.startsWith('a:') || tag.includes('xml:space')
  return isMarked ? tag : tag.replace(/>$/, ' xml:space="preserve">')
}

const lengthIn = (piece: PlacedPiece, start: number, end: number): number =>
  Math.min(end, piece.start + piece.text.length) - Math.max(start, piece.start)

/** The same range, in the text of the piece's element. */
const rangeIn = (piece: PlacedPiece, start: number, end: number): { start: number; end: number } => {
  const offset = (piece.source?.offset ?? 0) - piece.start
  return {
    start: Math.max(start, piece.start) + offset,
    end: Math.min(end, piece.start + piece.text.length) + offset,
  }
}

const tableOf = (element: XmlElement): XmlElement | null => {
  let parent = element.parent
  while (parent && parent.name !== 'tbl') parent = parent.parent
  return parent
}

const placeBeside = (element: XmlElement, isOutsideOfTable: boolean): XmlElement =>
  isOutsideOfTable ? (tableOf(element) ?? element) : element

/** A cell or a frame without a paragraph makes the file unreadable. */
const isLastParagraph = ([first, ...others]: readonly XmlElement[]): boolean =>
  first?.parent?.name !== 'body' && first?.parent?.all('p').length === others.length + 1
