import fc from 'fast-check'
import { expect, test } from 'vitest'
import { RowGroups } from './row-groups.ts'

const rowsOf = (ids: readonly number[]) => ids.map((id) => ({ id: `${id}` }))
const groupOf = (groups: ReturnType<RowGroups['arrange']>) =>
  new Map(groups.flatMap(({ key, rows }) => rows.map(({ id }) => [id, key])))

test('many rows make small groups', () => {
  const groups = new RowGroups().arrange(rowsOf([...Array(1000).keys()]))
  expect(groups).toHaveLength(100)
})

test('rows stay where they are while others come and go', () => {
  const change = fc.record({ at: fc.nat(60), comes: fc.boolean() })
  fc.assert(
    fc.property(fc.array(change, { maxLength: 15 }), (changes) => {
      const groups = new RowGroups()
      const ids = [...Array(50).keys()]
      let before = groupOf(groups.arrange(rowsOf(ids)))
      for (const [index, { at, comes }] of changes.entries()) {
        if (comes) ids.splice(at, 0, 100 + index)
        else ids.splice(at, 1)
        const arranged = groups.arrange(rowsOf(ids))
        expect(arranged.flatMap(({ rows }) => rows)).toEqual(rowsOf(ids))
        const after = groupOf(arranged)
        for (const [id, key] of before) expect(after.get(id) ?? key).toBe(key)
        before = after
      }
    }),
  )
})

test('rows in any order are all there, in groups of different names', () => {
  const shuffled = fc.shuffledSubarray([...Array(40).keys()], { minLength: 0 })
  fc.assert(
    fc.property(fc.array(shuffled, { maxLength: 5 }), (orders) => {
      const groups = new RowGroups()
      for (const ids of orders) {
        const arranged = groups.arrange(rowsOf(ids))
        expect(arranged.flatMap(({ rows }) => rows)).toEqual(rowsOf(ids))
        expect(new Set(arranged.map(({ key }) => key)).size).toBe(arranged.length)
      }
    }),
  )
})
