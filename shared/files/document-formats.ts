import { fileExtension } from './paths.ts'

/** Documents that the assistant reads and writes as Markdown. */
export type DocumentFormat = 'docx' | 'pptx' | 'xlsx' | 'pdf'

const formats: Readonly<Record<string, DocumentFormat>> = {
  docx: 'docx',
  doc: 'docx',
  pptx: 'pptx',
  ppt: 'pptx',
  xlsx: 'xlsx',
  xlsm: 'xlsx',
  xls: 'xlsx',
  pdf: 'pdf',
}

const labels = { docx: 'Word', pptx: 'PowerPoint', xlsx: 'Excel', pdf: 'PDF' } as const

/** By the file's name; a name of an older format counts as its successor. */
export const detectFormat = (path: string): DocumentFormat | undefined => {
  const extension = fileExtension(path)
  return Object.hasOwn(formats, extension) ? formats[extension] : undefined
}

export const formatLabel = (format: DocumentFormat): string => labels[format]
