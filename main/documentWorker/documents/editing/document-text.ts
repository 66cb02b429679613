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
  /** Of a heading from 1 on, of a list's item from 0 on. */
  readonly level?: number
  readonly pieces: readonly Piece[]
  readonly part: string
  readonly elements: readonly [XmlElement, ...XmlElement[]]
  /** What it would lose if it was made anew, as a noun phrase. */
  readonly keeps?: string
}

export const textOf = ({ pieces }: Pick<DocumentBlock, 'pieces'>): string =>
  pieces.map(({ text }) => text).join('')

const listKinds: readonly BlockKind[] = ['bullet', 'numbered']

/** What stands between two blocks: the items of a list and the rows of a table belong together. */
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

  constructor(blocks: readonly DocumentBlock[]) {
    const pieces: PlacedPiece[] = []
    const starts: number[] = []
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
    }
    this.blocks = blocks
    this.pieces = pieces
    this.starts = starts
    this.markdown = texts.join('')
  }

  endOf(block: number): number {
    const { length } = textOf(this.blocks[block] ?? { pieces: [] })
    return (this.starts[block] ?? 0) + length
  }
}
