import { readFile } from 'node:fs/promises'
import type { DocumentChange, TextReplacement } from '../../protocol.ts'
import { openWorkbook, type Workbook } from '../workbook.ts'
import { workbookToMarkdown } from '../xlsx-to-markdown.ts'
import { addToWorkbook } from './append-to-workbook.ts'
import { replaceInWorkbook } from './change-workbook.ts'

/** Changes a workbook; `change` gives how often something was found, and whether that was too often. */
const changeWorkbook = async (
  path: string,
  change: (workbook: Workbook) => { readonly count: number; readonly isAmbiguous?: boolean },
): Promise<DocumentChange> => {
  const workbook = openWorkbook(await readFile(path))
  const { tooComplex, reason } = workbookToMarkdown(workbook)
  if (tooComplex) return { outcome: 'refused', reason }
  const { count, isAmbiguous } = change(workbook)
  if (count === 0 || isAmbiguous) return { outcome: 'not-found', count }
  const bytes = workbook.file.pack()
  return { outcome: 'changed', count, bytes, markdown: workbookToMarkdown(openWorkbook(bytes)).markdown }
}

export const editXlsx = (path: string, replacement: TextReplacement): Promise<DocumentChange> =>
  changeWorkbook(path, (workbook) => {
    const count = replaceInWorkbook(workbook, replacement)
    return { count, isAmbiguous: count > 1 && !replacement.isEvery }
  })

export const appendToXlsx = (path: string, markdown: string): Promise<DocumentChange> =>
  changeWorkbook(path, (workbook) => {
    addToWorkbook(workbook, markdown)
    return { count: 1 }
  })
