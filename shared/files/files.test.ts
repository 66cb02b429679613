import { expect, test } from 'vitest'
import { i18n } from '#shared/localization'
import {
  type Attachment,
  attachmentListItem,
  expandFileExtensions,
  exportFileName,
  fileExtension,
  fileMatchesExtensions,
  fileNameFromPath,
  imageFormatFor,
  isImageFilePath,
  MAX_IMAGE_INPUT_BYTES,
  MAX_IMAGE_INPUT_EDGE_PX,
  summarizeAttachments,
  supportedImageFormatLabels,
} from './index.ts'

test.each([
  ['C:\\Users\\Ada\\My photo.JPG', 'My photo.JPG', 'jpg'],
  ['/home/ada/notes.tar.gz', 'notes.tar.gz', 'gz'],
  ['/home/ada.d/notes/', 'notes', ''],
  ['.png', '.png', ''],
  ['/', '/', ''],
])('the file of %s is %s, of the kind "%s"', (path, name, extension) => {
  expect(fileNameFromPath(path)).toBe(name)
  expect(fileExtension(path)).toBe(extension)
})

test('pictures are known by their extension', () => {
  const paths = ['C:\\a\\b.JPG', 'b.heic', '.png', 'b.tar.gz', 'folder/']
  expect(paths.map(isImageFilePath)).toEqual([true, true, false, false, false])
  expect(imageFormatFor('scan.tif')).toEqual({
    extension: 'tif',
    mimeType: 'image/tiff',
    handling: 'convert',
    label: 'TIFF',
  })
  expect(supportedImageFormatLabels.join(', ')).toBe(
    'PNG, JPEG, BMP, GIF, TGA, PNM, PPM, PGM, WebP, TIFF, AVIF, HEIC, HEIF',
  )
  expect([MAX_IMAGE_INPUT_BYTES, MAX_IMAGE_INPUT_EDGE_PX]).toEqual([26_214_400, 1536])
})

test.each<[name: string, wanted: unknown[] | null, fits: boolean]>([
  ['report.XLSX', ['.csv'], true],
  ['report.docx', ['*.PDF', ' odt '], true],
  ['report.docx', ['pdf'], false],
  ['no extension', ['txt'], false],
  ['.bashrc', ['bashrc'], false],
  ['anything', [], true],
  ['anything', ['*', '', 7], true],
  ['anything', null, true],
])('whether "%s" fits %j: %s', (name, wanted, fits) => {
  expect(fileMatchesExtensions(name, wanted)).toBe(fits)
})

test('related extensions follow those that were asked for', () => {
  expect(expandFileExtensions(['xls', 'pdf', 'XLS'])).toEqual([
    'xls',
    'pdf',
    'csv',
    'tsv',
    'xlsx',
    'xlsm',
    'ods',
  ])
})

const file = (name: string): Attachment => ({ kind: 'file', name, path: `/home/${name}` })
const folder: Attachment = { kind: 'folder', name: 'b.png', path: '/home/b.png' }

test.each<[items: Attachment[], summary: string]>([
  [[file('a.pdf'), file('b.PDF'), folder], '2 files, 1 folder · PDF'],
  [[file('a.b'), file('a.c'), file('a.d'), file('a.e'), file('a.f')], '5 files · B, C, D +2'],
  [[file('.profile'), file('backup.2026-01'), file('a.archive')], '3 files'],
  [[folder], '1 folder'],
])('attachments %#', (items, summary) => {
  expect(summarizeAttachments(items, i18n.t)).toBe(summary)
})

test('an attachment shows what it is', () => {
  const items = [folder, file('b.png'), file('b.txt')].map(attachmentListItem)
  expect(items.map(({ icon }) => icon)).toEqual(['folder', 'iosPhotos', 'files'])
  expect(items[2]).toEqual({ id: '/home/b.txt', label: 'b.txt', title: '/home/b.txt', icon: 'files' })
})

test.each([
  [
    { title: 'Q3 Report: Draft #2!', createdAt: '2024-05-01T10:00:00Z' },
    'norvanta-q3-report-draft-2-2024-05-01.jsonl',
  ],
  [{}, 'norvanta-ai-history-undated.jsonl'],
  [{ title: '你好', createdAt: null }, 'norvanta-ai-history-undated.jsonl'],
  [{ title: 'a'.repeat(70) }, `norvanta-${'a'.repeat(60)}-undated.jsonl`],
])('the session %j is saved as %s', (session, name) => {
  expect(exportFileName(session)).toBe(name)
})
