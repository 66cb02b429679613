import { largestOf } from '#shared/lib'
import type { OfficePackage, XmlElement } from '../../packages/index.ts'
import { drawnBlock, drawnElements, drawnTextOf } from '../drawn-texts.ts'
import {
  type BlockKind,
  type DocumentBlock,
  type Fragment,
  FULL_CELLS,
  inlinePieces,
  keepParagraph,
  type Look,
  mostKept,
  SEVERAL_LOOKS,
} from '../editing/index.ts'

const isOn = (value: string | undefined): boolean => value === '1' || value === 'true'

/** The names of a presentation's slides, in their order. */
export const slidesOf = (file: OfficePackage): string[] => {
  const main = file.mainPart
  const targets = new Map(file.relationships(main).map(({ id, target }) => [id, target]))
  const ids = file.read(main).child('sldIdLst')?.all('sldId') ?? []
  // Its plain id comes first, and the one with a prefix names the part.
  return ids
    .flatMap((each) => targets.get(each.attribute('r:id') ?? '') ?? [])
    .filter((part) => file.has(part))
}

/** Reads the texts of a presentation. */
export class SlideReader {
  readonly #file: OfficePackage

  constructor(file: OfficePackage) {
    this.#file = file
  }

  read(): DocumentBlock[] {
    return slidesOf(this.#file).flatMap((part, index) => {
      const blocks = this.#readTree(part)
      const [first] = blocks
      const notes = this.#readNotes(part)
      const slide = this.#file.read(part)
      const hasTitle = first?.kind === 'heading'
      // What a slide without a title begins with mustn't seem to belong to the one before.
      const border: DocumentBlock = {
        kind: 'rule',
        pieces: [{ text: '---' }],
        part,
        elements: [slide],
        keeps: 'slides',
      }
      return [...(hasTitle || index === 0 ? [] : [border]), ...blocks, ...notes]
    })
  }

  #readTree(part: string): DocumentBlock[] {
    const shapes = [...this.#file.read(part).descendants('sp', 'tbl', ...drawnElements)]
    const blocks = shapes.map((shape) => {
      if (shape.name === 'tbl') return this.#readTable(shape, part)
      if (shape.name === 'sp') return this.#readShape(shape, part)
      return drawnBlock(drawnTextOf(this.#file, part, shape), { part, elements: [shape], isClosed: true })
    })
    const titles = blocks.filter(([first]) => first?.kind === 'heading')
    return [...titles, ...blocks.filter((each) => !titles.includes(each))].flat()
  }

  #readNotes(slide: string): DocumentBlock[] {
    const part = this.#file.related(slide, 'notesSlide')
    if (!part || !this.#file.has(part)) return []
    const shapes = [...this.#file.read(part).descendants('sp')].filter(
      (shape) => placeholderOf(shape) === 'body',
    )
    return shapes
      .flatMap((shape) => this.#readShape(shape, part))
      .map((block, index) => ({
        ...block,
        kind: 'quote',
        keeps: 'notes of the speaker',
        pieces: [{ text: index === 0 ? '> Notes: ' : '> ' }, ...block.pieces.filter(({ source }) => source)],
      }))
  }

  #readShape(shape: XmlElement, part: string): DocumentBlock[] {
    const place = placeholderOf(shape)
    if (place && ['dt', 'ftr', 'sldNum', 'hdr'].includes(place)) return []
    const isTitle = place === 'title' || place === 'ctrTitle'
    const paragraphs = shape.child('txBody')?.all('p') ?? []
    const filled = paragraphs.filter((paragraph) =>
      [...paragraph.descendants('t')].some(({ text }) => text.trim()),
    )
    const counts = new Map<number, number>()
    return filled.map((paragraph, index) => {
      const { fragments, keeps } = this.#readRuns(paragraph, part)
      const properties = paragraph.child('pPr')
      const level = Number(properties?.attribute('lvl') ?? 0)
      const isListed = place === 'body' || place === 'obj'
      const kind: BlockKind =
        isTitle && index === 0
          ? 'heading'
          : properties?.child('buAutoNum')
            ? 'numbered'
            : properties?.child('buChar') || (isListed && !properties?.child('buNone'))
              ? 'bullet'
              : 'paragraph'
      const first = Number(properties?.child('buAutoNum')?.attribute('startAt') ?? 1)
      const number = (counts.get(level) ?? first - 1) + 1
      if (kind === 'numbered') counts.set(level, number)
      else counts.clear()
      const text = inlinePieces(fragments, { isHeading: kind === 'heading' })
      const indent = '  '.repeat(level)
      const sign = { heading: '# ', numbered: `${indent}${number}. `, bullet: `${indent}- ` }[
        kind as 'heading'
      ]
      return {
        kind,
        level: kind === 'heading' ? 1 : level,
        pieces: sign ? [{ text: sign }, ...text] : keepParagraph(text),
        part,
        elements: [paragraph],
        ...(keeps && { keeps }),
      }
    })
  }

  #readRuns(paragraph: XmlElement, part: string): { fragments: Fragment[]; keeps?: string } {
    let keeps: string | undefined
    const looks = new Set<string>()
    const fragments = paragraph.children.flatMap((run): Fragment[] => {
      if (run.name === 'br') return [{ text: '\n', look: {} }]
      if (run.name === 'm' || run.name === 'AlternateContent') {
        keeps ??= 'formulas'
        return [
          { text: [...run.descendants('t')].map(({ text }) => text).join(''), look: {}, lock: 'a formula' },
        ]
      }
      const node = run.child('t')
      if (!node?.text) return []
      const isField = run.name === 'fld'
      if (isField) keeps ??= 'fields'
      const properties = run.child('rPr')
      looks.add(properties?.innerXml ?? '')
      const link = properties?.child('hlinkClick')?.attribute('r:id')
      const target = link && this.#file.relationships(part).find(({ id }) => id === link)?.target
      const look: Look = {
        ...(isOn(properties?.attribute('b')) && { isBold: true }),
        ...(isOn(properties?.attribute('i')) && { isItalic: true }),
        ...(/^(?:sng|dbl)Strike$/.test(properties?.attribute('strike') ?? '') && { isStruck: true }),
        ...(/consolas|courier|mono/i.test(properties?.child('latin')?.attribute('typeface') ?? '') && {
          isCode: true,
        }),
        ...(target && /^(?:https?|mailto):/.test(target) && { link: target }),
      }
      const lock = isField ? 'a field that PowerPoint fills in by itself' : undefined
      return [{ text: node.text, look, source: { node, offset: 0 }, ...(lock && { lock }) }]
    })
    if (looks.size > 1) keeps ??= SEVERAL_LOOKS
    return { fragments, ...(keeps && { keeps }) }
  }

  #readTable(table: XmlElement, part: string): DocumentBlock[] {
    const rows = table.all('tr')
    const width = Math.max(1, largestOf(rows.map((row) => row.all('tc').length)))
    return rows.map((row, index) => {
      const keeps: string[] = []
      const cells = row.all('tc').map((cell) => {
        const texts = [...cell.descendants('p')].map((paragraph) => this.#readRuns(paragraph, part))
        const fragments = texts.flatMap((text, at): Fragment[] =>
          at > 0 ? [{ text: ' ', look: {} }, ...text.fragments] : text.fragments,
        )
        keeps.push(...texts.flatMap((text) => text.keeps ?? []))
        if (texts.filter((text) => text.fragments.length > 0).length > 1) keeps.push(FULL_CELLS)
        const shown = inlinePieces(fragments, { isCell: true, isHeading: index === 0 })
        return shown.length > 0 ? [{ text: ' ' }, ...shown, { text: ' |' }] : [{ text: ' |' }]
      })
      const header = index === 0 ? [{ text: `\n|${' --- |'.repeat(width)}` }] : []
      const missing = { text: ' |'.repeat(width - cells.length) }
      return {
        kind: 'row',
        pieces: [{ text: '|' }, ...cells.flat(), missing, ...header],
        part,
        elements: [row],
        ...mostKept(keeps),
      }
    })
  }
}

/** The role of a shape in its layout; a place for any content counts as text. */
const placeholderOf = (shape: XmlElement): string | undefined => {
  const place = shape.at('nvSpPr', 'nvPr', 'ph')
  return place && (place.attribute('type') ?? 'obj')
}
