import { expect, test } from 'vitest'
import {
  chunkProgressPercent,
  formatFamilyLabel,
  formatModelSizeLabel,
  getModelNameFromPath,
  selectDefaultOrFirstModel,
} from './index.ts'

test('the preferred model is chosen while it is listed', () => {
  expect(selectDefaultOrFirstModel(['a', 'b'], 'b')).toBe('b')
  expect(selectDefaultOrFirstModel(['a', 'b'], 'gone')).toBe('a')
  expect(selectDefaultOrFirstModel(['a', 'b'], null)).toBe('a')
  expect(selectDefaultOrFirstModel([], 'b')).toBeNull()
})

test('a model is called by its size, with what is known of it', () => {
  expect(formatFamilyLabel('Swift')).toBe('Norvanta Swift')
  expect(formatModelSizeLabel({ sizeCode: 'M', parameterCountBillions: 4, fileSizeMb: 2560 })).toBe(
    'Norvanta M (4B parameters, 2.5GB file size)',
  )
  expect(formatModelSizeLabel({ sizeCode: 'XL', fileSizeMb: 5000 })).toBe('Norvanta XL (4.9GB file size)')
  expect(formatModelSizeLabel({})).toBe('Norvanta')
})

test("the file's name depends on the system", () => {
  expect(getModelNameFromPath('C:\\models\\a/b.gguf', '\\')).toBe('a/b.gguf')
  expect(getModelNameFromPath('/models/b.gguf', '/')).toBe('b.gguf')
})

test.each([
  [undefined, null],
  [{}, null],
  [{ currentChunk: 0, totalChunks: 4 }, null],
  [{ currentChunk: 1, totalChunks: 3 }, 33],
  [{ currentChunk: 3, totalChunks: 3 }, 100],
])('%j is %s percent', (progress, percent) => {
  expect(chunkProgressPercent(progress)).toBe(percent)
})
