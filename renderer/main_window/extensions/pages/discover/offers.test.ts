import { expect, test } from 'vitest'
import type { ExtensionRegistration } from '#shared/cloud'
import { keyOf, newestOf, offersOf } from './offers.ts'

const entry = (id: string, publishedDate?: string) => ({ id, publishedDate }) as ExtensionRegistration

test('the newest stand first, each once, and those without a date last', () => {
  const skills = [entry('1'), entry('2', '2026-01-01'), entry('3', '2026-03-01'), entry('2', '2026-01-01')]
  const offers = newestOf(offersOf(skills, [entry('2', '2026-02-01'), entry('4', 'soon')]))
  expect(offers.map(keyOf)).toEqual(['skill-3', 'mcp-2', 'skill-2', 'skill-1', 'mcp-4'])
  expect(
    newestOf(
      offersOf(
        Array.from({ length: 500 }, (_, id) => entry(`${id}`)),
        [],
      ),
    ),
  ).toHaveLength(8)
})
