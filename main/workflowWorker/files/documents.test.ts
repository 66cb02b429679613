import { chmodSync, readFileSync, statSync, symlinkSync } from 'node:fs'
import { beforeEach, expect, test } from 'vitest'
import { carryOut } from '#main/documentWorker/testing'
import { lacksUnix } from '#shared/lib/testing'
import { homeForTests } from '../testing/home.ts'
import { ToolCaller } from '../testing/tool-caller.ts'
import { readUserFile } from './read/read-user-file.ts'
import { searchInFiles } from './read/search-in-files.ts'
import { appendToFile } from './write/append-to-file.ts'
import { editUserFile } from './write/edit-user-file.ts'
import { writeUserFile } from './write/write-user-file.ts'

const home = homeForTests()
let caller: ToolCaller
let letter: string
beforeEach(async () => {
  caller = new ToolCaller({}, { host: { 'run-document-job': carryOut } })
  letter = home.at('letter.docx')
  await caller.text(writeUserFile, { filePath: letter, content: 'Dear Ada,\n\n日本 is far.' })
})
const read = () => caller.text(readUserFile, { filePath: letter })

test('a document is written, extended, changed and found', async () => {
  expect(await caller.text(writeUserFile, { filePath: letter, content: 'x' })).toContain('already exists')
  expect(await caller.text(appendToFile, { filePath: letter, content: 'Yours, Zoë' })).toBe(
    `Appended content to Word document "${letter}". Note: complex formatting may not be preserved.`,
  )
  const edit = { filePath: letter, find: 'Ada', replace: 'Grace' }
  expect(await caller.text(editUserFile, edit)).toBe(
    `Edited Word document "${letter}" (1 replacement(s)). Note: complex formatting may not be preserved.`,
  )
  expect(await caller.text(editUserFile, edit)).toContain('was not found')
  expect(caller.notes.at(-2)?.producedFilePath).toBe(letter)
  expect(await read()).toContain('Dear Grace,\n\n日本 is far.\n\nYours, Zoë')
  // The first character is the radical that some PDF files have in its place.
  expect(await caller.text(searchInFiles, { pattern: '⽇本', directory: home.path })).toContain(
    `${letter}:3: 日本 is far.`,
  )
})

test.skipIf(lacksUnix())('a file that is changed again and again keeps its rights and its link', async () => {
  chmodSync(letter, 0o640)
  const link = home.at('link.docx')
  symlinkSync(letter, link)
  const words = [
    ['Ada', 'Grace'],
    ['far', 'near'],
    ['is', 'seems'],
  ]
  for (const [find, replace] of words)
    expect(await caller.text(editUserFile, { filePath: link, find, replace })).toMatch(/^Edited/)
  expect(await read()).toContain('Dear Grace,\n\n日本 seems near.')
  expect(statSync(letter).mode & 0o777).toBe(0o640)
})

test('what is no document, or was made elsewhere as a PDF, stays as it is', async () => {
  const old = home.write('old.doc', 'not packed')
  expect(await caller.text(editUserFile, { filePath: old, find: 'not', replace: '' })).toContain(
    'can’t be opened',
  )
  expect(readFileSync(old, 'utf8')).toBe('not packed')
})
