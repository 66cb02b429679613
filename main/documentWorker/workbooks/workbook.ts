import { OfficePackage, type XmlElement } from '../packages/index.ts'
import { type NumberFormat, readNumberFormats } from './formats.ts'
import { readSharedTexts, type SharedTexts } from './shared-texts.ts'

export interface Sheet {
  readonly name: string
  /** Its file in the package. */
  readonly part: string
  /** People don't see it, and often don't know of it. */
  readonly isHidden?: boolean
}

/** An Excel workbook, with what all of its sheets refer to. */
export interface Workbook {
  readonly file: OfficePackage
  readonly sheets: readonly Sheet[]
  readonly texts: SharedTexts
  /** How the numbers of each style that cells have are shown, by the style's number. */
  readonly numberFormats: readonly NumberFormat[]
  /** Its days are counted from 1904. */
  readonly is1904: boolean
}

const sheetsOf = (file: OfficePackage, main: XmlElement): Sheet[] => {
  const relationships = file.relationships(file.mainPart)
  return (main.child('sheets')?.all('sheet') ?? []).flatMap((sheet, index) => {
    const relationship = relationships.find(({ id }) => id === sheet.attribute('id'))
    // Sheets that are a chart have no cells.
    if (relationship?.kind !== 'worksheet') return []
    const state = sheet.attribute('state') ?? 'visible'
    return {
      name: sheet.attribute('name') ?? `Sheet${index + 1}`,
      part: relationship.target,
      ...(state !== 'visible' && { isHidden: true }),
    }
  })
}

/** The sheet that is meant when nobody names one. */
export const firstSheetOf = ({ sheets }: Workbook): Sheet | undefined =>
  sheets.find(({ isHidden }) => !isHidden) ?? sheets[0]

/** Throws a text for the model when the file is no workbook, or one that is too large. */
export const openWorkbook = (packed: Uint8Array): Workbook => {
  const file = OfficePackage.open(packed)
  const main = file.read(file.mainPart)
  if (main.name !== 'workbook')
    throw new Error('This file is no Excel workbook, or not one that can be read.')
  const texts = file.related(file.mainPart, 'sharedStrings')
  const styles = file.related(file.mainPart, 'styles')
  return {
    file,
    sheets: sheetsOf(file, main),
    texts: readSharedTexts(texts ? file.bytesOf(texts) : new Uint8Array()),
    numberFormats: styles ? readNumberFormats(file.read(styles)) : [],
    is1904: ['1', 'true'].includes(main.child('workbookPr')?.attribute('date1904') ?? ''),
  }
}
