import type { XmlElement } from '../../packages/index.ts'
import { changeXml } from '../../packages/index.ts'
import { type DocumentBlock, type DocumentText, textOf } from './document-text.ts'
import type { FileChanges } from './file-changes.ts'
import type { Renderer } from './renderer.ts'
import { isOnlyLook, TooComplexError } from './too-complex.ts'
import type { TextChange } from './word-changes.ts'

interface Region {
  readonly first: number
  readonly last: number
}

/** The blocks around each change, with those joined that touch. */
export const regionsOf = (text: DocumentText, changes: readonly TextChange[]): Region[] => {
  const regions: { first: number; last: number }[] = []
  for (const { start, end } of changes.toSorted((one, other) => one.start - other.start)) {
    const first = text.blockAt(start)
    const last = text.blockAt(end)
    const before = regions.at(-1)
    if (before && before.last >= first) before.last = Math.max(before.last, last)
    else regions.push({ first, last })
  }
  return regions
}

/** Makes whole paragraphs and rows anew, where a change is more than one of words. */
export class BlockEditor {
  readonly #text: DocumentText
  readonly #changes: FileChanges
  readonly #renderer: Renderer

  constructor(text: DocumentText, changes: FileChanges, renderer: Renderer) {
    this.#text = text
    this.#changes = changes
    this.#renderer = renderer
  }

  /** Only blocks that read differently now are made anew. */
  change({ first, last }: Region, changes: readonly TextChange[]): void {
    const from = this.#text.starts[first] ?? 0
    let text = changeXml(
      this.#text.markdown.slice(from, this.#text.ends[last] ?? 0),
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
    const lost = old.find(({ keeps }) => keeps && !(text === '' && isOnlyLook(keeps)))?.keeps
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
    const isRows = !text || text.split('\n').every((line) => line.trim().startsWith('|'))
    if (!gone) {
      if (!text) return
      const beside = before ?? behind
      if (!beside || beside.isClosed) throw new TooComplexError(beside?.keeps ?? 'no text to go by')
      const element = before ? beside.elements.at(-1) : beside.elements[0]
      const place = placeBeside(element as XmlElement, beside.kind === 'row' && !isRows)
      const at = before ? place.end : place.start
      this.#changes.insert(beside.part, at, this.#renderer.render(text, beside, false))
      return
    }
    const elements = [gone, ...others]
    const table = tableOf(gone)
    const hasRows = old.some(({ kind }) => kind === 'row')
    const isWholeTable = hasRows && table !== null && elements.length === [...table.descendants('tr')].length
    if (elements.some(({ parent }) => parent !== gone.parent) || (hasRows && !isRows && !isWholeTable))
      throw new TooComplexError('a table or a frame')
    const beside = old[0] as DocumentBlock
    const isNeeded = !hasRows && isLastParagraph(elements)
    const empty = isNeeded ? `<${gone.fullName}/>` : ''
    // Of fewer texts than before, the first may be one that stood further down.
    const takesItsPlace = text.split(/\n+/).length >= old.length
    const xml = text ? this.#renderer.render(text, beside, takesItsPlace) : empty
    if (isWholeTable && !(isRows && text)) {
      // On a slide a table stands in a frame of its own.
      if (table.parent?.name === 'graphicData') throw new TooComplexError('a table of a slide')
      this.#changes.replace(table, xml)
    } else {
      this.#changes.replace(gone, xml)
      for (const element of others) this.#changes.replace(element, '')
    }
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
