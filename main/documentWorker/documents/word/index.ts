/** Word documents as Markdown, and back in the look that a file has. */
import { readFile } from 'node:fs/promises'
import { OfficePackage } from '../../packages/index.ts'
import type {
  DocumentChange,
  DocumentReadResult,
  DocumentWriteOptions,
  TextReplacement,
} from '../../protocol.ts'
import { DocumentEditor, DocumentText, describeChange } from '../editing/index.ts'
import { needsWidePage, parseMarkdown } from '../markdown/index.ts'
import { openTemplate } from '../open-template.ts'
import { builtInWordTemplate } from './built-in-template.ts'
import { addToBody, fillBody } from './fill-body.ts'
import { WordReader } from './read-blocks.ts'
import { WordRenderer } from './render-blocks.ts'

const MAIN = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml'

const textOf = (file: OfficePackage): string => new DocumentText(new WordReader(file).read()).markdown

export const docxToMarkdown = async (path: string): Promise<DocumentReadResult> => ({
  markdown: textOf(OfficePackage.open(await readFile(path))),
  tooComplex: false,
})

/** Starts from the person's template, or from ours without one. */
export const markdownToDocx = async (
  markdown: string,
  { title, template }: DocumentWriteOptions = {},
): Promise<Uint8Array> => {
  const write = (file: OfficePackage) => {
    fillBody(file, new WordRenderer(file).render(markdown))
    // A template may say of itself that it is one.
    file.setType(file.mainPart, MAIN)
    if (title) file.setTitle(title)
    return file.pack()
  }
  return openTemplate(template, () => builtInWordTemplate(needsWidePage(parseMarkdown(markdown))), write)
}

/** Changes only what is asked for: everything else in the file stays as it was. */
export const editDocx = async (
  path: string,
  { find, replace, isEvery }: TextReplacement,
): Promise<DocumentChange> => {
  const file = OfficePackage.open(await readFile(path))
  const reader = new WordReader(file)
  const blocks = reader.read()
  const renderer = new WordRenderer(file, blocks)
  const change = () => {
    const outcome = new DocumentEditor(file, blocks, renderer).replace(find, replace, isEvery)
    if (outcome.count > 0 && !outcome.isAmbiguous)
      for (const edge of reader.repeated)
        new DocumentEditor(file, edge, renderer).replace(find, replace, isEvery)
    return outcome
  }
  return describeChange(file, change, textOf)
}

/** Adds to the end what looks as the text before it. */
export const appendToDocx = async (path: string, markdown: string): Promise<DocumentChange> => {
  const file = OfficePackage.open(await readFile(path))
  const renderer = new WordRenderer(file, new WordReader(file).read())
  const add = () => {
    addToBody(file, renderer.render(markdown))
    return { count: 1 }
  }
  return describeChange(file, add, textOf)
}
