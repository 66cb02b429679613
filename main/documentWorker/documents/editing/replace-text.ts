import { encodeXml, type OfficePackage, type XmlElement } from '../../packages/index.ts'
import { inlineText, parseInlines } from '../markdown/index.ts'
import { type DocumentBlock, DocumentText, type PlacedPiece } from './document-text.ts'
import { FileChanges } from './file-changes.ts'
import { findText } from './find-text.ts'
import { changesOf, type LineChange } from './line-changes.ts'
import type { Renderer } from './renderer.ts'
import { BlockEditor, regionsOf } from './replace-blocks.ts'
import { SEVERAL_LOOKS, TooComplexError } from './too-complex.ts'
import type { TextChange } from './word-changes.ts'

export interface ReplaceOutcome {
  readonly count: number
  /** Only one was to be replaced, so none was. */
  readonly isAmbiguous?: boolean
}

/** Nothing in it can be a sign of Markdown. */
const isText = (text: string): boolean => !/[\n*_~`[\]\\<]/.test(text)

/** A change within the text of one element. */
interface NodeChange {
  readonly node: XmlElement
  readonly start: number
  readonly end: number
  readonly xml: string
  /** It brings letters of another look, for which the text is taken apart. */
  readonly isSplit?: boolean
}

const blockStart = /^(?:#{1,6}|[-*+]|\d+[.)]|>|\|)(?:\s|$)/
const signsOnly = /^[*~`\\]+$/

/** What letters look like apart from what Markdown can tell. */
const lookOf = (run: XmlElement): string => {
  const look = run.child('rPr')
  const own = look?.source
    .slice(look.start, look.innerStart)
    .replace(/\s(?:b|i|strike|lang|dirty|err)="[^"]*"/g, '')
  const told = ['b', 'bCs', 'i', 'iCs', 'strike', 'rStyle', 'lang']
  const others = look?.children.filter(({ name }) => !told.includes(name)).map(({ xml }) => xml) ?? []
  return others.length > 0 || own?.includes('=') ? `${own}${others.join('')}` : ''
}

/** Changes of the texts in a document, which leave everything else in its file as it was. */
export class DocumentEditor {
  readonly #text: DocumentText
  readonly #renderer: Renderer
  readonly #changes: FileChanges

  constructor(file: OfficePackage, blocks: readonly DocumentBlock[], renderer: Renderer) {
    this.#text = new DocumentText(blocks)
    this.#renderer = renderer
    this.#changes = new FileChanges(file, blocks)
  }

  /** Throws a `TooComplexError`, and changes nothing then. */
  replace(find: string, replacement: string, isEvery: boolean): ReplaceOutcome {
    const found = findText(this.#text, find)
    if (found.length === 0) return { count: 0 }
    if (found.length > 1 && !isEvery) return { count: found.length, isAmbiguous: true }
    const lines = found.flatMap((each) => changesOf(each, replacement))
    const small = lines.map((line) => this.#lineChanges(line))
    const regions = regionsOf(
      this.#text,
      lines.flatMap(({ words }, index) => (small[index] ? [] : words)),
    )
    const inRegions = new Map(regions.map((region): [typeof region, TextChange[]] => [region, []]))
    const alone = lines.flatMap(({ words, whole }, index) => {
      const block = this.#text.blockAt(whole.start)
      const region = regions.find(({ first, last }) => block >= first && block <= last)
      if (!region) return small[index] ?? []
      inRegions.get(region)?.push(...words)
      return []
    })
    this.#changeNodes(alone)
    const blocks = new BlockEditor(this.#text, this.#changes, this.#renderer)
    for (const [region, changes] of inRegions) blocks.change(region, changes)
    this.#changes.write()
    return { count: found.length }
  }

  /** None when more changes than words within one paragraph. */
  #lineChanges({ words, whole }: LineChange): NodeChange[] | null {
    const block = this.#text.blockAt(whole.start)
    const becomesOther =
      blockStart.test(whole.text) || (!whole.text && whole.end >= (this.#text.ends[block] ?? 0))
    if (whole.start === this.#text.starts[block] && becomesOther) return null
    const changes = words.map((change) => this.#wordChanges(change))
    return changes.every((change) => change !== null) ? changes.flat() : this.#lookChanges(whole)
  }

  #wordChanges({ start, end, text }: TextChange): NodeChange[] | null {
    if (!isText(text)) return null
    const touched = this.#text.piecesIn(start, end)
    const covered = touched.reduce((sum, piece) => sum + lengthIn(piece, start, end), 0)
    if (touched.some(({ source, lock }) => !source && !lock) || covered < end - start) return null
    return this.#replacePieces(touched, { start, end }, encodeXml(text))
  }

  /** Makes letters bold or the like, or takes that back. */
  #lookChanges({ start, end, text }: TextChange): NodeChange[] | null {
    const touched = this.#text.piecesIn(start, end)
    const texts = touched.filter(({ source }) => source)
    const hasSigns = texts.length < touched.length
    const covered = touched.reduce((sum, piece) => sum + lengthIn(piece, start, end), 0)
    const isLine = !text.includes('\n') && covered === end - start
    if (!isLine || touched.some(({ source, text: sign }) => !source && !signsOnly.test(sign))) return null
    const [first = this.#text.pieceBeside(start)] = texts
    const run = first?.source?.node.parent
    if (!first?.source || !run) return null
    const inlines = parseInlines(text)
    const isPlain = inlines.every(
      ({ text: letters, ...look }) => !letters.includes('\n') && Object.keys(look).length === 0,
    )
    if (!text || (isPlain && !hasSigns))
      return this.#replacePieces(texts, { start, end }, encodeXml(inlineText(inlines)))
    if (new Set(texts.map(({ source }) => lookOf(source?.node.parent ?? run))).size > 1)
      throw new TooComplexError(SEVERAL_LOOKS)
    const { node } = first.source
    const part = this.#text.blocks[first.block]?.part ?? ''
    const runs = this.#renderer.renderRuns(inlines, { run, part, keepsMarks: !hasSigns })
    const again = `<${run.fullName}>${run.child('rPr')?.xml ?? ''}${textTag(node)}`
    const xml = `</${node.fullName}></${run.fullName}>${runs}${again}`
    return this.#replacePieces(texts, { start, end }, xml, true)
  }

  #replacePieces(
    touched: readonly PlacedPiece[],
    { start, end }: { readonly start: number; readonly end: number },
    xml: string,
    isSplit = false,
  ): NodeChange[] | null {
    const lock = touched.find((piece) => piece.lock)?.lock
    if (lock) throw new TooComplexError(lock)
    if (new Set(touched.map(({ block }) => block)).size > 1) return null
    const change = { xml, isSplit }
    if (touched.length > 0)
      return touched.flatMap((piece, index) =>
        piece.source
          ? [
              {
                ...rangeIn(piece, start, end),
                node: piece.source.node,
                ...(index === 0 ? change : { xml: '' }),
              },
            ]
          : [],
      )
    const piece = this.#text.pieceBeside(start)
    if (piece?.lock) throw new TooComplexError(piece.lock)
    if (!piece?.source) return null
    const place = piece.source.offset + start - piece.start
    return [{ node: piece.source.node, start: place, end: place, ...change }]
  }

  #changeNodes(changes: readonly NodeChange[]): void {
    const byNode = new Map<XmlElement, NodeChange[]>()
    for (const change of changes) {
      const known = byNode.get(change.node)
      if (known) known.push(change)
      else byNode.set(change.node, [change])
    }
    for (const [node, list] of byNode) {
      const { text } = node
      const pieces: string[] = []
      let at = 0
      for (const { start, end, xml } of list.toSorted((one, other) => one.start - other.start)) {
        pieces.push(encodeXml(text.slice(at, start)), xml)
        at = end
      }
      const xml = [...pieces, encodeXml(text.slice(at))].join('')
      const needsSpace = list.some(({ isSplit }) => isSplit) || xml.trim() !== xml
      this.#changes.replace(node, `${needsSpace ? textTag(node) : openingOf(node)}${xml}</${node.fullName}>`)
    }
  }
}

const openingOf = ({ source, start, innerStart }: XmlElement): string =>
  source.slice(start, innerStart).replace(/\s*\/>$/, '>')

/** Word drops blanks at the edges of a text that isn't marked to keep them. */
const textTag = (node: XmlElement): string => {
  const tag = openingOf(node)
  return node.fullName.startsWith('a:') || tag.includes('xml:space')
    ? tag
    : tag.replace(/>$/, ' xml:space="preserve">')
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
