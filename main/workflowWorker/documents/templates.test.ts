import { expect, test } from 'vitest'
import { homeForTests } from '../testing/home.ts'
import { resolveDocumentTemplate } from './templates.ts'

const home = homeForTests()

test('a template is used while it is there and of the right kind', async () => {
  const docx = home.write('Letter.DOCX')
  home.write('folder.pptx/file')
  const resolve = (format: 'docx' | 'pptx' | 'xlsx' | 'pdf', path: string | null) =>
    resolveDocumentTemplate(format, { docx: path, pptx: path, xlsx: path })
  expect(await resolve('docx', ` ${docx} `)).toEqual({ userFilePath: docx })
  expect(await resolve('pptx', docx)).toEqual({})
  expect(await resolve('pdf', docx)).toEqual({})
  expect(await resolve('pptx', home.at('folder.pptx'))).toEqual({})
  expect(await resolve('docx', home.at('gone.docx'))).toEqual({})
  expect(await resolve('docx', null)).toEqual({})
  expect(await resolveDocumentTemplate('docx', null)).toEqual({})
})
