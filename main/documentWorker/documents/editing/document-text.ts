import type { XmlElement } from '../../packages/index.ts'

/** A piece of a document's Markdown. */
export interface Piece {
  readonly text: string
  /** The element whose text it is, from which character on. Signs of Markdown belong to none. */
  readonly source?: { readonly node: XmlElement; readonly offset: number }
  /** Why it can't be changed, as a noun phrase. */
  readonly lock?: string
}

export type BlockKind = 'paragraph' | 'heading' | 'bullet' | 'numbered' | 'quote' | 'code' | 'rule' | 'row'

/** A paragraph, an item of a list or a row of a table, and where it stands in its part of the file. */
export interface DocumentBlock {
  readonly kind: BlockKind
  /** A heading's level from 1 on; that of a list's item from 0 on. */
  readonly level?: number
  readonly pieces: readonly Piece[]
  readonly part: string
  readonly elements: readonly [XmlElement, ...XmlElement[]]
  /** The thing that the block would lose if it was made anew, as a noun phrase. */
  readonly keeps?: string
  /** No paragraph can be put beside this one. */
  readonly isClosed?: boolean
}

export const textOf = ({ pieces }: Pick<DocumentBlock, 'pieces'>): string =>
  pieces.map(({ text }) => text).join('')

const listKinds: readonly BlockKind[] = ['bullet', 'numbered']

/** Text between two blocks: the items of a list and the rows of a table belong together. */
const breakBetween = (one: DocumentBlock, next: DocumentBlock): string => {
  const isOneTable = one.kind === 'row' && one.elements[0].parent === next.elements[0].parent
  const isBelow = (one.level ?? 0) + (next.level ?? 0) > 0
  const isOneList =
    listKinds.includes(one.kind) && listKinds.includes(next.kind) && (one.kind === next.kind || isBelow)
  return (isOneTable && next.kind === 'row') || isOneList ? '\n' : '\n\n'
}

export interface PlacedPiece extends Piece {
  readonly start: number
  readonly block: number
}

/** The whole text of a document, which knows of each character where it comes from. */
export class DocumentText {
  readonly markdown: string
  readonly blocks: readonly DocumentBlock[]
  readonly pieces: readonly PlacedPiece[]
  /** Where each block begins. */
  readonly starts: readonly number[]
  readonly ends: readonly number[]

  constructor(blocks: readonly DocumentBlock[]) {
    const pieces: PlacedPiece[] = []
    const [starts, ends]: [number[], number[]] = [[], []]
    const texts: string[] = []
    let at = 0
    const add = (text: string) => {
      texts.push(text)
      at += text.length
    }
    for (const [index, block] of blocks.entries()) {
      const before = blocks[index - 1]
      if (before) add(breakBetween(before, block))
      starts.push(at)
      for (const piece of block.pieces) {
        pieces.push({ ...piece, start: at, block: index })
        add(piece.text)
      }
      ends.push(at)
    }
    this.blocks = blocks
    this.pieces = pieces
    this.starts = starts
    this.ends = ends
    this.markdown = texts.join('')
  }

  /** The last block that begins there or before. */
  blockAt(at: number): number {
    return Math.max(
      0,
      lastUpTo(this.starts, (start) => start, at),
    )
  }

  piecesIn(start: number, end: number): PlacedPiece[] {
    const pieces: PlacedPiece[] = []
    for (let index = this.#pieceAt(start); index < this.pieces.length; index++) {
      const piece = this.pieces[index]
      if (!piece || piece.start >= end) break
      if (piece.start + piece.text.length > start) pieces.push(piece)
    }
    return pieces
  }

  /** The piece that a new text belongs to: it goes on as that before it, or else begins that behind. */
  pieceBeside(at: number): PlacedPiece | undefined {
    const index = this.#pieceAt(at)
    const [before, behind] = [this.pieces[index - 1], this.pieces[index]]
    if (behind && behind.start < at) return behind
    const touchesBefore = before?.source && before.start + before.text.length === at
    return touchesBefore ? before : behind?.source && behind.start === at ? behind : undefined
  }

  /** The first piece that doesn't end before. */
  #pieceAt(at: number): number {
    const index = Math.max(
      0,
      lastUpTo(this.pieces, ({ start }) => start, at),
    )
    const piece = this.pieces[index]
    return piece && piece.start + piece.text.length <= at && piece.start < at ? index + 1 : index
  }
}

/** The last of sorted values that isn't larger; -1 when all are. */
const lastUpTo = <Value>(
  values: readonly Value[],
  numberOf: (value: Value) => number,
  limit: number,
): number => {
  let [low, high] = [0, values.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (numberOf(values[middle] as Value) <= limit) low = middle + 1
    else high = middle
  }
  return low - 1
}
