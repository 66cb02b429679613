import { largestOf } from '#shared/lib'
import { encodeXml } from '../../packages/index.ts'
import { NorvantaColors as colors, NorvantaFonts as fonts, otherFonts } from '../brand.ts'
import {
  canBeFollowed,
  columnWidths,
  type Inline,
  inlineText,
  LETTERS_IN_LINE,
  type MarkdownBlock,
  needsWidePage,
  numericColumns,
  parseInlines,
  parseMarkdown,
} from '../markdown/index.ts'

const inlineHtml = ({ text, isBold, isItalic, isStruck, isCode, link }: Inline): string => {
  const marks = [isBold && 'strong', isItalic && 'em', isStruck && 's', isCode && 'code'].filter(
    (tag) => tag !== false && tag !== undefined,
  )
  const inside = marks.reduce(
    (html, tag) => `<${tag}>${html}</${tag}>`,
    encodeXml(text).replaceAll('\n', '<br>'),
  )
  return canBeFollowed(link) ? `<a href="${encodeXml(link)}">${inside}</a>` : inside
}

const html = (inlines: readonly Inline[]): string => inlines.map(inlineHtml).join('')

/** Items that stand deeper belong to the one before them. */
const listHtml = ({ ordered, start, items }: Extract<MarkdownBlock, { type: 'list' }>): string => {
  const tag = ordered ? 'ol' : 'ul'
  const pieces: string[] = []
  const depths: number[] = []
  for (const { inlines, depth } of items) {
    while ((depths.at(-1) ?? -1) > depth && depths.length > 1) {
      pieces.push(`</li></${tag}>`)
      depths.pop()
    }
    if (depths.length === 0 || depth > (depths.at(-1) ?? 0)) {
      // It may belong to an item of a list of the other kind.
      const place = depths.length === 0 && depth > 0 ? ` style="margin-left:${1.6 * depth}em"` : ''
      pieces.push(`<${tag}${ordered && start > 1 && depth === 0 ? ` start="${start}"` : ''}${place}>`)
      depths.push(depth)
    } else pieces.push('</li>')
    pieces.push(`<li>${html(inlines)}`)
  }
  return pieces.join('') + `</li></${tag}>`.repeat(depths.length)
}

/** As many stand beside one another on a page that lies on its side. */
const LETTERS_ON_SIDE = 128

type Table = Extract<MarkdownBlock, { type: 'table' }>

const tableHtml = ({ headers, rows }: Table, letters: number): string => {
  const count = largestOf([headers, ...rows].map((row) => row.length))
  const isNumeric = numericColumns(rows, count)
  const rowHtml = (cells: readonly string[], tag: 'td' | 'th') =>
    `<tr>${isNumeric
      .map(
        (isNumber, column) =>
          `<${tag}${isNumber ? ' class="number"' : ''}>${html(parseInlines(cells[column] ?? ''))}</${tag}>`,
      )
      .join('')}</tr>`
  const { shares, scale } = columnWidths([headers, ...rows], letters)
  const columns = shares.map((share) => `<col style="width:${(100 * share).toFixed(1)}%">`).join('')
  const size = scale < 1 ? ` style="font-size:${scale.toFixed(2)}em"` : ''
  return `<table${size}><colgroup>${columns}</colgroup><thead>${rowHtml(headers, 'th')}</thead><tbody>${rows.map((row) => rowHtml(row, 'td')).join('')}</tbody></table>`
}

const blockHtml = (block: MarkdownBlock, letters: number): string => {
  switch (block.type) {
    case 'paragraph':
      return `<p>${html(block.inlines)}</p>`
    case 'heading':
      return `<h${block.level}>${html(block.inlines)}</h${block.level}>`
    case 'blockquote':
      return `<blockquote>${html(block.inlines)}</blockquote>`
    case 'code':
      return `<pre>${encodeXml(block.text)}</pre>`
    case 'hr':
      return '<hr>'
    case 'list':
      return listHtml(block)
    case 'table':
      return tableHtml(block, letters)
  }
}

const sansSerif = `"${fonts.body}", Carlito, "Segoe UI", "Helvetica Neue", "${otherFonts.eastAsia}", "PingFang SC", "Noto Sans CJK SC", sans-serif, "Segoe UI Emoji", "Apple Color Emoji", "Noto Color Emoji"`

const style = `
@page { size: A4; margin: 22mm 20mm }
body { margin: 0; font: 11pt/1.45 ${sansSerif}; color: #${colors.bodyText}; overflow-wrap: anywhere }
h1, h2, h3, h4, h5, h6 { margin: 1.2em 0 .35em; line-height: 1.2; break-after: avoid }
h1 { font-size: 20pt; color: #${colors.primaryDark} } h2 { font-size: 15pt; color: #${colors.secondary} }
h3 { font-size: 13pt; color: #${colors.purple} } h4 { font-size: 11.5pt; color: #${colors.magenta} }
h5, h6 { font-size: 11pt; color: #${colors.mutedText} }
body > :first-child { margin-top: 0 }
p { margin: 0 0 .7em } ul, ol { margin: 0 0 .7em; padding-left: 1.6em } li { margin: .2em 0 } li > ul, li > ol { margin: 0 } ul + ol, ol + ul { margin-top: -.5em } li::marker { color: #${colors.magenta} }
a { color: #${colors.accent} }
table { table-layout: fixed; border-collapse: collapse; width: 100%; margin: .4em 0 1.1em; border-bottom: 1.2pt solid #${colors.primaryDark} }
th { background: #${colors.primaryDark}; color: #${colors.white}; text-align: left }
th, td { padding: .36em .64em; vertical-align: top } td { border-top: .5pt solid #d9dce3 } tr { break-inside: avoid }
tbody tr:nth-child(even) { background: #${colors.light} }
.number { text-align: right; white-space: nowrap }
blockquote { margin: .9em 0; padding: .1em 1em; border-left: 3pt solid #${colors.pink}; color: #${colors.mutedText}; font-style: italic }
pre, code { font-family: ${otherFonts.code}, Menlo, monospace; font-size: .86em; background: #${colors.light} }
pre { padding: 7pt 9pt; white-space: pre-wrap } hr { border: 0; border-top: .75pt solid #a6a6a6; margin: 1.2em 0 }`

/** The page that is printed for a PDF. It runs no script and asks for nothing from outside. */
export const markdownToPage = (markdown: string, title?: string): string => {
  const blocks = parseMarkdown(markdown)
  const isOnSide = needsWidePage(blocks)
  const letters = isOnSide ? LETTERS_ON_SIDE : LETTERS_IN_LINE
  const page = isOnSide ? '@page { size: A4 landscape }' : ''
  const heading = blocks.find((block) => block.type === 'heading')
  // Programs show it in place of the file's name, and screen readers say it first.
  const name = title || inlineText(heading?.inlines ?? []) || 'Document'
  const policy = "default-src 'none'; style-src 'unsafe-inline'"
  return `<!doctype html><html><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${policy}"><title>${encodeXml(name)}</title><style>${style}${page}</style></head><body>${blocks.map((block) => blockHtml(block, letters)).join('\n')}</body></html>`
}
