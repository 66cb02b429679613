import { largestOf } from '#shared/lib'
import { encodeXml, namespaces, type OfficePackage, type XmlElement } from '../../packages/index.ts'
import type { BlockKind, DocumentBlock } from '../editing/document-text.ts'
import type { Renderer } from '../editing/renderer.ts'
import { rowsOf } from '../editing/rows-of.ts'
import { TooComplexError } from '../editing/too-complex.ts'
import {
  canBeFollowed,
  columnWidths,
  type Inline,
  type MarkdownBlock,
  numericColumns,
  parseInlines,
  parseMarkdown,
} from '../markdown/index.ts'
import { ListNumbering } from './list-numbering.ts'
import { type Properties, propertiesOf, propertiesXml } from './properties.ts'
import { ensureStyle, ensureTableStyle } from './template-styles.ts'

/** How the paragraphs of one kind look in a document. */
interface ParagraphLook {
  readonly paragraph: Properties
  readonly letters: Properties
}

type Kind = Exclude<BlockKind, 'row' | 'rule'>

const styleNames: Readonly<Record<Exclude<Kind, 'paragraph' | 'heading'>, string>> = {
  bullet: 'List Bullet',
  numbered: 'List Number',
  quote: 'Quote',
  code: 'HTML Preformatted',
}

/** Of one paragraph only, or told by Markdown anyway. */
const ownOfParagraph = ['sectPr', 'pageBreakBefore', 'framePr', 'rPr', 'pPrChange', 'keepNext']
const toldByMarkdown = ['b', 'bCs', 'i', 'iCs', 'strike', 'rPrChange']
const ownOfLetters = [...toldByMarkdown, 'u', 'highlight', 'vertAlign', 'rStyle', 'rPrChange', 'lang']

const signs: Readonly<Record<string, string>> = { '': '', '\t': '<w:tab/>', '\n': '<w:br/>' }

/** Of a usual letter, in twentieths of a point, and how high it is, in halves of one. */
const LETTER_WIDTH = 112
const LETTER_SIZE = 22
const A4_TEXT_WIDTH = 9298

const val = (name: string, value: string | number) => `<w:${name} w:val="${encodeXml(String(value))}"/>`

const textRuns = ({ elements: [element] }: DocumentBlock): XmlElement[] =>
  element.all('r').filter((run) => run.child('t'))

const lookOf = (block: DocumentBlock): ParagraphLook => ({
  paragraph: propertiesOf(block.elements[0].child('pPr'), ownOfParagraph),
  letters: propertiesOf(textRuns(block)[0]?.child('rPr'), ownOfLetters),
})

/** Makes the paragraphs and tables of a Word file, in its own styles and in the look of what stands there. */
export class WordRenderer {
  readonly #file: OfficePackage
  readonly #blocks: readonly DocumentBlock[]
  readonly #lists: ListNumbering
  readonly #looks = new Map<string, ParagraphLook>()
  /** To which links are noted. */
  #part: string

  constructor(file: OfficePackage, blocks: readonly DocumentBlock[] = []) {
    this.#file = file
    this.#blocks = blocks
    this.#lists = new ListNumbering(file)
    this.#part = file.mainPart
  }

  /** With a neighbour, rows of its table or items of its list go on in its manner. */
  render(markdown: string, beside?: DocumentBlock, takesItsPlace = false): string {
    this.#part = beside?.part ?? this.#file.mainPart
    const isRows = beside?.kind === 'row' && markdown.split('\n').every((line) => line.trim().startsWith('|'))
    const xml = isRows
      ? this.#renderRows(markdown, beside)
      : parseMarkdown(markdown)
          .map((block, index) => {
            const isLikeIt = takesItsPlace && index === 0 && block.type === 'paragraph'
            return isLikeIt && beside?.kind === 'paragraph'
              ? this.#paragraph('paragraph', block.inlines, { look: lookOf(beside) })
              : this.#renderBlock(block, beside)
          })
          .join('')
    return this.#withPrefix(xml)
  }

  /** Some programs call the namespace of Word by another name than "w". */
  #withPrefix(xml: string): string {
    const { fullName } = this.#file.read(this.#part)
    const prefix = fullName.slice(0, fullName.indexOf(':') + 1)
    if (prefix === 'w:') return xml
    return xml.replace(/<[^>]+>/g, (tag) =>
      tag.replace(/^(<\/?)w:/, `$1${prefix}`).replaceAll(' w:', ` ${prefix}`),
    )
  }

  renderRuns: Renderer['renderRuns'] = (inlines, { run, part, keepsMarks }) => {
    this.#part = part
    const letters = propertiesOf(run.child('rPr'), keepsMarks ? ['rPrChange'] : toldByMarkdown)
    return this.#withPrefix(inlines.map((inline) => this.#run(inline, letters)).join(''))
  }

  #renderBlock(block: MarkdownBlock, beside: DocumentBlock | undefined): string {
    switch (block.type) {
      case 'paragraph':
        return this.#paragraph('paragraph', block.inlines)
      case 'heading':
        return this.#paragraph('heading', block.inlines, { level: block.level })
      case 'blockquote':
        return this.#paragraph('quote', block.inlines)
      case 'code':
        return block.text
          .split('\n')
          .map((text) => this.#paragraph('code', [{ text }]))
          .join('')
      case 'hr':
        return `<w:p><w:pPr><w:pBdr><w:bottom w:val="single" w:sz="6" w:space="1" w:color="A6A6A6"/></w:pBdr></w:pPr></w:p>`
      case 'list': {
        const kind = block.ordered ? 'numbered' : 'bullet'
        const goesOn =
          beside?.kind === kind ? beside.elements[0].at('pPr', 'numPr', 'numId')?.attribute('val') : undefined
        const list = goesOn ?? this.#lists.start(block.ordered, block.start)
        return block.items
          .map(({ inlines, depth }) => this.#paragraph(kind, inlines, { level: depth, list }))
          .join('')
      }
      case 'table':
        return this.#table(block)
    }
  }

  #paragraph(
    kind: Kind,
    inlines: readonly Inline[],
    {
      level = 0,
      list,
      look = this.#usualLook(kind, level),
    }: { level?: number; list?: string; look?: ParagraphLook } = {},
  ): string {
    const numPr = list && `<w:numPr>${val('ilvl', Math.min(8, level))}${val('numId', list)}</w:numPr>`
    const { ind: _, ...paragraph } = look.paragraph
    const properties = propertiesXml('pPr', numPr ? { ...paragraph, numPr } : look.paragraph)
    return `<w:p>${properties}${inlines.map((inline) => this.#run(inline, look.letters)).join('')}</w:p>`
  }

  #run({ text, isBold, isItalic, isStruck, isCode, link }: Inline, letters: Properties): string {
    const style = canBeFollowed(link) ? 'Hyperlink' : isCode ? 'HTML Code' : null
    const properties = propertiesXml('rPr', {
      ...letters,
      ...(isBold && { b: '<w:b/>', bCs: '<w:bCs/>' }),
      ...(isItalic && { i: '<w:i/>', iCs: '<w:iCs/>' }),
      ...(isStruck && { strike: '<w:strike/>' }),
      ...(style && { rStyle: val('rStyle', ensureStyle(this.#file, 'character', style)) }),
    })
    const pieces = text
      .split(/([\t\n])/)
      .map((piece) => signs[piece] ?? `<w:t xml:space="preserve">${encodeXml(piece)}</w:t>`)
    const run = `<w:r>${properties}${pieces.join('')}</w:r>`
    if (!canBeFollowed(link)) return run
    const id = this.#file.relate(this.#part, 'hyperlink', link, true)
    return `<w:hyperlink xmlns:r="${namespaces.office}" r:id="${id}">${run}</w:hyperlink>`
  }

  /** The look of most text of this kind in the document; without any, that of its style. */
  #usualLook(kind: Kind, level: number): ParagraphLook {
    const key = kind === 'heading' ? `${kind}${level}` : kind
    const known = this.#looks.get(key)
    if (known) return known
    const weights = new Map<string, { look: ParagraphLook; weight: number }>()
    for (const block of this.#blocks) {
      if (block.kind !== kind || block.part !== this.#part || (kind === 'heading' && block.level !== level))
        continue
      const look = lookOf(block)
      const name = JSON.stringify(look)
      const length = textRuns(block).reduce((sum, run) => sum + (run.child('t')?.text.length ?? 0), 0)
      weights.set(name, { look, weight: (weights.get(name)?.weight ?? 0) + length })
    }
    const [usual] = [...weights.values()].sort((one, other) => other.weight - one.weight)
    const look = usual?.look ?? { paragraph: this.#styleOf(kind, level), letters: {} }
    this.#looks.set(key, look)
    return look
  }

  #styleOf(kind: Kind, level: number): Properties {
    if (kind === 'paragraph') return {}
    const name = kind === 'heading' ? `heading ${level}` : styleNames[kind]
    return { pStyle: val('pStyle', ensureStyle(this.#file, 'paragraph', name)) }
  }

  /** Columns share the width by the length of their texts. */
  #table({ headers, rows }: Extract<MarkdownBlock, { type: 'table' }>): string {
    const all = [headers, ...rows]
    const count = largestOf(all.map((row) => row.length))
    const width = this.#textWidth()
    const { shares, scale } = columnWidths(all, width / LETTER_WIDTH)
    const widths = shares.map((share) => Math.round(width * share))
    const size = Math.round(LETTER_SIZE * scale)
    const letters: Properties = scale < 1 ? { sz: val('sz', size), szCs: val('szCs', size) } : {}
    const isNumeric = numericColumns(rows, count)
    const cell = (text: string, column: number, isHeader: boolean) =>
      `<w:tc><w:tcPr><w:tcW w:w="${widths[column]}" w:type="dxa"/></w:tcPr><w:p>${isNumeric[column] ? '<w:pPr><w:jc w:val="right"/></w:pPr>' : ''}${parseInlines(
        text,
      )
        .map((inline) => this.#run(isHeader ? { ...inline, isBold: true } : inline, letters))
        .join('')}</w:p></w:tc>`
    const row = (cells: readonly string[], isHeader: boolean) =>
      `<w:tr>${isHeader ? '<w:trPr><w:cantSplit/><w:tblHeader/></w:trPr>' : '<w:trPr><w:cantSplit/></w:trPr>'}${widths
        .map((_, column) => cell(cells[column] ?? '', column, isHeader))
        .join('')}</w:tr>`
    const style = val('tblStyle', ensureTableStyle(this.#file))
    // Word needs a paragraph between two tables, and behind the last one.
    return `<w:tbl><w:tblPr>${style}<w:tblW w:w="5000" w:type="pct"/><w:tblLook w:val="0420" w:firstRow="1" w:lastRow="0" w:firstColumn="0" w:lastColumn="0" w:noHBand="0" w:noVBand="1"/></w:tblPr><w:tblGrid>${widths
      .map((column) => `<w:gridCol w:w="${column}"/>`)
      .join(
        '',
      )}</w:tblGrid>${row(headers, true)}${rows.map((cells) => row(cells, false)).join('')}</w:tbl><w:p><w:pPr><w:spacing w:after="0"/></w:pPr></w:p>`
  }

  /** In twentieths of a point. */
  #textWidth(): number {
    const section = [...this.#file.read(this.#file.mainPart).descendants('sectPr')].at(-1)
    const size = (name: string, of: string) => Number(section?.child(name)?.attribute(of) ?? Number.NaN)
    return size('pgSz', 'w') - size('pgMar', 'left') - size('pgMar', 'right') || A4_TEXT_WIDTH
  }

  /** Like the row beside them, with other texts. */
  #renderRows(markdown: string, beside: DocumentBlock): string {
    const [row] = beside.elements
    const cells = row.all('tc')
    if (cells.some((cell) => cell.at('tcPr', 'vMerge'))) throw new TooComplexError('merged cells')
    return rowsOf(markdown, cells.length)
      .map((texts) => {
        const fresh = cells.map((cell, column) => {
          const paragraph = cell.child('p')
          const run = paragraph?.all('r').find((each) => each.child('t'))
          const letters = propertiesOf(run?.child('rPr'), ownOfLetters)
          const inlines = parseInlines(texts[column] ?? '')
          return `<w:tc>${cell.child('tcPr')?.xml ?? ''}<w:p>${paragraph?.child('pPr')?.xml ?? ''}${inlines
            .map((inline) => this.#run(inline, letters))
            .join('')}</w:p></w:tc>`
        })
        return `<w:tr>${row.child('trPr')?.xml ?? ''}${fresh.join('')}</w:tr>`
      })
      .join('')
  }
}
