import { expect, test } from 'vitest'
import { getValueAtPath, setNestedValue } from './index.ts'

test.each([
  ['a.b', 1],
  ['a', { b: 1 }],
  ['a.b.c', undefined],
  ['none.b', undefined],
  ['nothing.b', undefined],
  ['a.constructor', undefined],
  ['', undefined],
])('the path "%s" leads to %o', (path, value) => {
  expect(getValueAtPath({ a: { b: 1 }, nothing: null }, path)).toEqual(value)
})

test('a value finds its place, also where the way there is missing', () => {
  const record = { kept: 1, empty: null, text: 'x' }
  setNestedValue(record, ['a', 'b'], 1)
  setNestedValue(record, ['empty', 'b'], 2)
  setNestedValue(record, ['text', 'b'], 3)
  setNestedValue(record, [], 4)
  setNestedValue(record, ['__proto__', 'spoilt'], 5)
  setNestedValue(null, ['a'], 6)
  expect(record).toEqual({ kept: 1, empty: { b: 2 }, text: 'x', a: { b: 1 } })
  expect({}).not.toHaveProperty('spoilt')
})
