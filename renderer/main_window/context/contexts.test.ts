import { expect, test } from 'vitest'
import { attachmentDisplayName, toPanelAttachment } from './contexts.ts'

test.each([
  ['C:\\Users\\me\\Documents\\', 'Documents'],
  ['/tmp/report.pdf', 'report.pdf'],
  ['report.pdf', 'report.pdf'],
  ['/', ''],
])('the path %s is shown as "%s"', (path, name) => {
  expect(attachmentDisplayName(path)).toBe(name)
  expect(toPanelAttachment(path, 'file')).toEqual({ path, name: name || path, kind: 'file' })
})
