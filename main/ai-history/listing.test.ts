import { expect, it } from 'vitest'
import type { AiHistoryQuery } from '#shared/ai-history'
import { findPage, toSummary } from './listing.ts'
import { sessionNamed } from './testing.ts'

const answering = (content: string) => [
  { id: '1', role: 'assistant' as const, content, timestamp: '' },
  { id: '2', role: 'system' as const, content: 'hidden', timestamp: '' },
]

const sessions = [
  sessionNamed('1 Weekly Report', { favorite: true }),
  sessionNamed('2', { messages: answering('A REPORT'), metadata: { schemaVersion: 1, taskType: 'rewrite' } }),
  sessionNamed('3', { source: 'workflow', metadata: { schemaVersion: 1, projectId: 'p' } }),
  sessionNamed('0', { updatedAt: '2027' }),
]

it.each<[Partial<AiHistoryQuery>, string[], number]>([
  [{}, ['0', '3', '2', '1 Weekly Report'], 4],
  [{ query: ' report ' }, ['2', '1 Weekly Report'], 2],
  [{ favoritesOnly: true }, ['1 Weekly Report'], 1],
  [{ source: 'workflow' }, ['3'], 1],
  [{ source: 'inference', taskType: 'rewrite' }, ['2'], 1],
  [{ projectId: 'p' }, ['3'], 1],
  [{ offset: 1, limit: 2 }, ['3', '2'], 4],
  [{ offset: 40 }, [], 4],
  [{ offset: -3, limit: -1 }, [], 4],
])('%j finds %j', (query, ids, total) => {
  const page = findPage(sessions, { offset: 0, limit: 20, ...query })
  expect(page.items.map(({ id }) => id)).toEqual(ids)
  expect(page.total).toBe(total)
})

it.each([
  ['## **Done**', 'Done'],
  ['x'.repeat(160), 'x'.repeat(160)],
  ['x'.repeat(161), `${'x'.repeat(160)}…`],
  [`${'x'.repeat(159)}😀`, `${'x'.repeat(159)}…`],
])('the answer %j is shown as %j', (content, preview) => {
  expect(toSummary(sessionNamed('1', { messages: answering(content) }))).toMatchObject({
    preview,
    messageCount: 1,
    favorite: false,
    hasPlan: false,
  })
})
