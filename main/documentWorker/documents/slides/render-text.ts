import { largestOf } from '#shared/lib'
import { encodeXml, type OfficePackage, type XmlElement } from '../../packages/index.ts'
import { otherFonts } from '../brand.ts'
import { type DocumentBlock, type Renderer, rowsOf, TooComplexError } from '../editing/index.ts'
import {
  canBeFollowed,
  columnWidths,
  type Inline,
  numericColumns,
  parseInlines,
  parseMarkdown,
} from '../markdown/index.ts'
import type { SlideLine, SlideTable } from './plan-slides.ts'

/** Adds the address to the links of a part and returns its id there. */
type NoteLink = (address: string) => string

const linesXml = (look: string, text: string): string =>
  text
    .replaceAll('\t', '    ')
    .split('\n')
    .map((line) => `<a:r>${look}<a:t>${encodeXml(line)}</a:t></a:r>`)
    .join('<a:br/>')

const runXml = (inline: Inline, noteLink: NoteLink, attributes = '', fill = ''): string => {
  const { text, isBold, isItalic, isStruck, isCode, link } = inline
  const marks = `${isBold ? ' b="1"' : ''}${isItalic ? ' i="1"' : ''}${isStruck ? ' strike="sngStrike"' : ''}`
  const font = isCode ? `<a:latin typeface="${otherFonts.code}"/>` : ''
  const click = canBeFollowed(link) ? `<a:hlinkClick r:id="${noteLink(link)}"/>` : ''
  const look = `<a:rPr lang="en-US"${attributes}${marks}>${fill}${font}${click}</a:rPr>`
  return linesXml(look, text)
}

const NO_BULLET = ' marL="0" indent="0"'
const bullets: Readonly<Record<SlideLine['kind'], string>> = {
  paragraph: '<a:buNone/>',
  heading: '<a:buNone/>',
  quote: '<a:buNone/>',
  code: '<a:spcBef><a:spcPts val="0"/></a:spcBef><a:buNone/>',
  bullet: '',
  numbered: '<a:buFont typeface="+mj-lt"/><a:buAutoNum type="arabicPeriod"/>',
}

/** A list that goes on on another slide goes on with its numbers. */
const startingAt = (bullet: string, first = 1): string =>
  first > 1 ? bullet.replace('<a:buAutoNum', `<a:buAutoNum startAt="${first}"`) : bullet

const muted =
  '<a:solidFill><a:schemeClr val="tx1"><a:lumMod val="65000"/><a:lumOff val="35000"/></a:schemeClr></a:solidFill>'

/** For a template whose texts have no bullets by themselves. */
const ownBullet = '<a:buFont typeface="Arial"/><a:buChar char="•"/>'
const ownPlace = (level: number) => ` marL="${342_900 + level * 400_000}" indent="-342900"`

export const lineXml = (
  { kind, level, inlines, firstNumber }: SlideLine,
  noteLink: NoteLink,
  hasBullets = true,
): string => {
  const isListed = kind === 'bullet' || kind === 'numbered'
  const listPlace = `${hasBullets ? '' : ownPlace(level)}${level > 0 ? ` lvl="${level}"` : ''}`
  const place = isListed ? listPlace : NO_BULLET
  const bullet = kind === 'bullet' && !hasBullets ? ownBullet : startingAt(bullets[kind], firstNumber)
  const runs = inlines.map((inline) => {
    if (kind === 'heading') return runXml({ ...inline, isBold: true }, noteLink)
    if (kind === 'quote') return runXml({ ...inline, isItalic: true }, noteLink, '', muted)
    return runXml(
      kind === 'code' ? { ...inline, isCode: true } : inline,
      noteLink,
      kind === 'code' ? ' sz="1400"' : '',
    )
  })
  return `<a:p><a:pPr${place}>${bullet}</a:pPr>${runs.join('')}</a:p>`
}

const ROW_HEIGHT = 370_840
/** Of a usual letter, beside its height. */
const LETTER_WIDTH = 66

const schemeFill = (color: string, inside = ''): string =>
  `<a:solidFill><a:schemeClr val="${color}">${inside}</a:schemeClr></a:solidFill>`
/** In the colours of the template: a head with light letters, and every second row tinted. */
const headFill = schemeFill('accent1')
const bandFill = schemeFill('accent1', '<a:lumMod val="10000"/><a:lumOff val="90000"/>')
const plainFill = schemeFill('bg1')

export const tableXml = ({ headers, rows }: SlideTable, width: number, noteLink: NoteLink): string => {
  const all = [headers, ...rows]
  const count = largestOf(all.map((row) => row.length))
  const isNumeric = numericColumns(rows, count)
  const usual = count > 6 ? 1200 : 1600
  const { shares, scale } = columnWidths(all, width / (usual * LETTER_WIDTH))
  const size = Math.round((usual * scale) / 100) * 100
  const cellXml = (text: string, column: number, isHead: boolean, fill: string) => {
    const runs = parseInlines(text).map((inline) =>
      runXml(
        isHead ? { ...inline, isBold: true } : inline,
        noteLink,
        ` sz="${size}"`,
        isHead ? schemeFill('bg1') : '',
      ),
    )
    const content = runs.join('') || `<a:endParaRPr lang="en-US" sz="${size}"/>`
    const place = isNumeric[column] ? '<a:pPr algn="r"/>' : ''
    return `<a:tc><a:txBody><a:bodyPr/><a:lstStyle/><a:p>${place}${content}</a:p></a:txBody><a:tcPr anchor="ctr">${fill}</a:tcPr></a:tc>`
  }
  const rowXml = (row: readonly string[], index: number) => {
    const bodyFill = index % 2 === 0 ? bandFill : plainFill
    const fill = index === 0 ? headFill : bodyFill
    const cells = shares.map((_, column) => cellXml(row[column] ?? '', column, index === 0, fill))
    return `<a:tr h="${ROW_HEIGHT}">${cells.join('')}</a:tr>`
  }
  const columns = shares.map((share) => `<a:gridCol w="${Math.round(width * share)}"/>`)
  return `<a:tbl><a:tblPr firstRow="1" bandRow="1"/><a:tblGrid>${columns.join('')}</a:tblGrid>${all.map(rowXml).join('')}</a:tbl>`
}

/** New lines of a text or rows of a table that stand on a slide, in the look of the one beside them. */
export const renderBeside = (file: OfficePackage, markdown: string, beside: DocumentBlock): string => {
  const [element] = beside.elements
  const noteLink = (address: string) => file.relate(beside.part, 'hyperlink', address, true)
  if (!element.fullName.startsWith('a:') || beside.kind === 'heading')
    throw new TooComplexError('slides whose layout would change')
  if (beside.kind === 'row') return rowsBeside(element, markdown, noteLink)
  return parseMarkdown(markdown)
    .flatMap((block) => {
      if (block.type === 'paragraph') return [{ inlines: block.inlines, level: beside.level ?? 0 }]
      if (block.type === 'list') return block.items.map(({ inlines, depth }) => ({ inlines, level: depth }))
      throw new TooComplexError('slides whose layout would change')
    })
    .map(({ inlines, level }) => {
      const properties = (element.child('pPr')?.xml ?? '<a:pPr/>').replace(/\s+lvl="\d+"/, '')
      const placed = level > 0 ? properties.replace('<a:pPr', `<a:pPr lvl="${level}"`) : properties
      return `<a:p>${placed}${runsLike(element, inlines, noteLink)}</a:p>`
    })
    .join('')
}

export const runsBeside =
  (file: OfficePackage): Renderer['renderRuns'] =>
  (inlines, { run, part, keepsMarks }) => {
    const look = run.child('rPr')
    const own = look?.source.slice(look.start, look.innerStart) ?? '<a:rPr lang="en-US">'
    const isMarked = (name: string) => keepsMarks && new RegExp(`\\s${name}="(?!0|false|noStrike)`).test(own)
    const bare = own.replace(/\s(?:b|i|strike)="[^"]*"/g, '').replace(/\s*\/?>$/, '')
    return inlines
      .map(({ text, isBold, isItalic, isStruck, link }) => {
        const marks = `${isBold || isMarked('b') ? ' b="1"' : ''}${isItalic || isMarked('i') ? ' i="1"' : ''}${isStruck || isMarked('strike') ? ' strike="sngStrike"' : ''}`
        const click = canBeFollowed(link)
          ? `<a:hlinkClick r:id="${file.relate(part, 'hyperlink', link, true)}"/>`
          : ''
        return linesXml(`${bare}${marks}>${look?.innerXml ?? ''}${click}</a:rPr>`, text)
      })
      .join('')
  }

const runsLike = (
  paragraph: XmlElement | undefined,
  inlines: readonly Inline[],
  noteLink: NoteLink,
): string => {
  const look = paragraph?.child('r')?.child('rPr')
  const size = look?.attribute('sz')
  const fill = look?.child('solidFill')?.xml
  return inlines.map((inline) => runXml(inline, noteLink, size ? ` sz="${size}"` : '', fill)).join('')
}

const rowsBeside = (row: XmlElement, markdown: string, noteLink: NoteLink): string => {
  const cells = row.all('tc')
  return rowsOf(markdown, cells.length)
    .map((texts) => {
      const fresh = cells.map((cell, column) => {
        const paragraph = cell.at('txBody', 'p')
        const runs = runsLike(paragraph, parseInlines(texts[column] ?? ''), noteLink)
        return `<a:tc><a:txBody><a:bodyPr/><a:lstStyle/><a:p>${paragraph?.child('pPr')?.xml ?? ''}${runs}</a:p></a:txBody>${cell.child('tcPr')?.xml ?? ''}</a:tc>`
      })
      return `<a:tr h="${row.attribute('h') ?? ROW_HEIGHT}">${fresh.join('')}</a:tr>`
    })
    .join('')
}
