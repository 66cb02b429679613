import { readFile } from 'node:fs/promises'
import { createLogger } from '#main/node'
import { NorvantaColors, NorvantaFonts } from '../documents/brand.ts'
import type { XmlElement } from '../packages/index.ts'
import { readSheet } from './sheet-reader.ts'
import { openWorkbook, type Workbook } from './workbook.ts'

const logger = createLogger('[documentWorker]:')

/** How new workbooks look: elements as they stand in one. */
export interface WorkbookStyle {
  readonly headerFont: string
  readonly headerFill: string
  readonly tabColor: string
  /** The colours that the others may name by their numbers. */
  readonly theme?: string
}

const color = (name: keyof typeof NorvantaColors) => `rgb="FF${NorvantaColors[name]}"`

export const builtInStyle: WorkbookStyle = {
  headerFont: `<font><b/><sz val="11"/><color ${color('white')}/><name val="${NorvantaFonts.heading}"/></font>`,
  headerFill: `<fill><patternFill patternType="solid"><fgColor ${color('primaryDark')}/></patternFill></fill>`,
  tabColor: `<tabColor ${color('pink')}/>`,
}

/** An element as it stands in a file that gives no prefixes to names. */
const markupOf = ({ xml }: XmlElement): string => xml.replace(/(<\/?)[\w.-]+:/g, '$1')

const withBold = (font: XmlElement): string => {
  const others = font.children.filter(({ name }) => name !== 'b').map(markupOf)
  return `<font><b/>${others.join('')}</font>`
}

/** The look of the first cell in a workbook, which new ones take on for their headers. */
export const readWorkbookStyle = (workbook: Workbook): WorkbookStyle => {
  const { file, sheets } = workbook
  const [sheet] = sheets
  const stylesPart = file.related(file.mainPart, 'styles')
  if (!sheet || !stylesPart) return builtInStyle
  let style: string | undefined
  let tabColor: string | undefined
  readSheet(workbook, sheet, {
    open: (name, attributes) => {
      const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`)
      if (name === 'tabColor') tabColor = `<tabColor${written.join('')}/>`
    },
    row: ({ number, cells: [first] }) => {
      if (number === 1 && first?.column === 1) style = first.attributes.s ?? '0'
      return true
    },
  })
  const styles = file.read(stylesPart)
  const format = style && styles.child('cellXfs')?.all('xf')[Number(style)]
  if (!format) return { ...builtInStyle, ...(tabColor && { tabColor }) }
  const font = styles.child('fonts')?.all('font')[Number(format.attribute('fontId'))]
  const fill = styles.child('fills')?.all('fill')[Number(format.attribute('fillId'))]
  const theme = file.related(file.mainPart, 'theme')
  return {
    headerFont: font ? withBold(font) : builtInStyle.headerFont,
    headerFill: fill?.child('patternFill') ? markupOf(fill) : builtInStyle.headerFill,
    tabColor: tabColor ?? builtInStyle.tabColor,
    ...(theme && { theme: file.read(theme).source }),
  }
}

/** The same for a template of the person. One that can't be used never keeps them from their workbook. */
export const styleOfTemplate = async (path: string): Promise<WorkbookStyle> => {
  try {
    return readWorkbookStyle(openWorkbook(await readFile(path)))
  } catch (error) {
    logger.warn('The template could not be used:', error)
    return builtInStyle
  }
}
