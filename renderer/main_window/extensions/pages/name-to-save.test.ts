import { expect, test } from 'vitest'
import { nameToSave } from './name-to-save.ts'

test.each([
  ['Physio booking', undefined, 'physio-booking'],
  ['週報', undefined, 'new-skill'],
  ['週報 2', undefined, 'new-skill'],
  ['2027', undefined, '2027'],
  ['週報', 'weekly-report', 'weekly-report'],
  ['', 'weekly-report', ''],
  ['!?', undefined, ''],
])('%j in the place of %j is kept as %j', (name, before, kept) => {
  expect(nameToSave({ name }, before === undefined ? undefined : { name: before }, 'new-skill')).toBe(kept)
})
