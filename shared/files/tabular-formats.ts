import { fileExtension } from './paths.ts'

/** Files with rows and columns, by how they are read. */
export type TabularFormat = 'csv' | 'tsv' | 'xlsx'

const formats: Readonly<Record<string, TabularFormat>> = {
  csv: 'csv',
  tsv: 'tsv',
  tab: 'tsv',
  xlsx: 'xlsx',
  xlsm: 'xlsx',
  xls: 'xlsx',
}

export const detectTabularFormat = (path: string): TabularFormat | undefined => {
  const extension = fileExtension(path)
  return Object.hasOwn(formats, extension) ? formats[extension] : undefined
}
