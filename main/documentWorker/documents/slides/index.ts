/** Presentations as Markdown, and back on the layouts that a file has. */
import { readFile } from 'node:fs/promises'
import { OfficePackage } from '../../packages/index.ts'
import type {
  DocumentChange,
  DocumentReadResult,
  DocumentWriteOptions,
  TextReplacement,
} from '../../protocol.ts'
import { DocumentEditor, DocumentText, describeChange } from '../editing/index.ts'
import { openTemplate } from '../open-template.ts'
import { SlideWriter } from './add-slides.ts'
import { builtInSlidesTemplate } from './built-in-template.ts'
import { SlideReader } from './read-slides.ts'
import { renderBeside, runsBeside } from './render-text.ts'

const MAIN = 'application/vnd.openxmlformats-officedocument.presentationml.presentation.main+xml'

const textOf = (file: OfficePackage): string => new DocumentText(new SlideReader(file).read()).markdown

export const pptxToMarkdown = async (path: string): Promise<DocumentReadResult> => ({
  markdown: textOf(OfficePackage.open(await readFile(path))),
  tooComplex: false,
})

/** Starts from the person's template, or from ours without one. */
export const markdownToPptx = async (
  markdown: string,
  { title, template }: DocumentWriteOptions = {},
): Promise<Uint8Array> =>
  openTemplate(template, builtInSlidesTemplate, (file) => {
    const writer = new SlideWriter(file)
    writer.deleteAll()
    writer.add(markdown, true)
    // A template may say of itself that it is one.
    file.setType(file.mainPart, MAIN)
    if (title) file.setTitle(title)
    return file.pack()
  })

/** Changes only what is asked for: everything else in the file stays as it was. */
export const editPptx = async (
  path: string,
  { find, replace, isEvery }: TextReplacement,
): Promise<DocumentChange> => {
  const file = OfficePackage.open(await readFile(path))
  const blocks = new SlideReader(file).read()
  const editor = new DocumentEditor(file, blocks, {
    render: (text, beside) => renderBeside(file, text, beside),
    renderRuns: runsBeside(file),
  })
  return describeChange(file, () => editor.replace(find, replace, isEvery), textOf)
}

/** Adds slides behind the last one. */
export const appendToPptx = async (path: string, markdown: string): Promise<DocumentChange> => {
  const file = OfficePackage.open(await readFile(path))
  const add = () => {
    new SlideWriter(file).add(markdown, false)
    return { count: 1 }
  }
  return describeChange(file, add, textOf)
}
