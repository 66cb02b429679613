import { unpackFiles } from '../packages/index.ts'
import { type NumberKind, readNumberKinds } from './formats.ts'
import { readSharedTexts, type SharedTexts } from './shared-texts.ts'
import { readXmlBytes } from './xml.ts'

export interface Sheet {
  readonly name: string
  /** Its file in the package. */
  readonly file: string
}

/** The files of a workbook, with what all of its sheets refer to. */
export interface Workbook {
  readonly files: Readonly<Record<string, Uint8Array>>
  readonly sheets: readonly Sheet[]
  readonly texts: SharedTexts
  readonly numberKinds: readonly NumberKind[]
  /** Its days are counted from 1904. */
  readonly is1904: boolean
}

interface Relation {
  readonly id: string
  /** The last part of its type, such as "worksheet". */
  readonly type: string
  readonly file: string
}

/** Where a path leads that is written in a file of the package. */
const resolveFile = (from: string, target: string): string => {
  const parts = target.startsWith('/') ? [] : from.split('/').slice(0, -1)
  for (const part of target.split('/')) {
    if (part === '..') parts.pop()
    else if (part && part !== '.') parts.push(part)
  }
  return parts.join('/')
}

export const relationsFileOf = (file: string): string => file.replace(/([^/]*)$/, '_rels/$1.rels')

/** What a file of the package refers to. */
export const relationsOf = (files: Workbook['files'], file: string): readonly Relation[] => {
  const relations: Relation[] = []
  readXmlBytes(files[relationsFileOf(file)] ?? new Uint8Array(), {
    open: (name, { Id: id = '', Type: type = '', Target: target = '', TargetMode: mode }) => {
      if (name === 'Relationship' && mode !== 'External')
        relations.push({ id, type: type.slice(type.lastIndexOf('/') + 1), file: resolveFile(file, target) })
    },
  })
  return relations
}

const NO_WORKBOOK = 'This file is no Excel workbook, or one of an old format. Saving it anew as .xlsx helps.'

export const mainFileOf = (files: Workbook['files']): string => {
  const main = relationsOf(files, '').find(({ type }) => type === 'officeDocument')
  if (!main || !files[main.file]) throw new Error(NO_WORKBOOK)
  return main.file
}

/** Throws a text for the model when the file is no workbook, or one that is too large. */
export const openWorkbook = (packed: Uint8Array): Workbook => {
  const files = unpackFiles(packed)
  const main = mainFileOf(files)
  const relations = relationsOf(files, main)
  const sheets: Sheet[] = []
  let is1904 = false
  readXmlBytes(files[main] ?? new Uint8Array(), {
    open: (name, attributes) => {
      if (name === 'workbookPr') is1904 = ['1', 'true'].includes(attributes.date1904 ?? '')
      if (name !== 'sheet') return
      const idName = Object.keys(attributes).find((key) => key.endsWith(':id'))
      const relation = relations.find(({ id }) => id === attributes[idName ?? ''])
      // Sheets that are a chart have no cells.
      if (relation?.type === 'worksheet')
        sheets.push({ name: attributes.name ?? `Sheet${sheets.length + 1}`, file: relation.file })
    },
  })
  const fileOf = (type: string) => files[relations.find((relation) => relation.type === type)?.file ?? '']
  return {
    files,
    sheets,
    texts: readSharedTexts(fileOf('sharedStrings')),
    numberKinds: readNumberKinds(fileOf('styles')),
    is1904,
  }
}
