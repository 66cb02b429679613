import { expect, test } from 'vitest'
import { McpConnection } from '#main/mcp-client'
import { connectionTo } from '../../../main/mcp-client/testing/index.ts'
import { LocalServer, Router } from '../http/index.ts'
import { dateAfter, daysBetween, weekOf } from './dates.ts'
import { addDateService, DATE_SERVICE_PATH } from './index.ts'

const day = (text: string) => new Date(text)

test.each([
  ['2026-01-31', 1, 'months', '2026-02-28'],
  ['2024-02-29', 1, 'years', '2025-02-28'],
  ['2026-03-31', -1, 'months', '2026-02-28'],
  ['2026-03-06', 1, 'working days', '2026-03-09'],
  ['2026-03-09', -3, 'working days', '2026-03-04'],
  ['2026-12-30', 2, 'weeks', '2027-01-13'],
] as const)('%s and %i %s is %s', (start, amount, unit, expected) => {
  expect(dateAfter(day(start), amount, unit)).toEqual(day(expected))
})

test('days are counted in both directions, and weeks as calendars do', () => {
  expect(daysBetween(day('2026-03-06'), day('2026-03-13'))).toEqual({ days: 7, workingDays: 5 })
  expect(daysBetween(day('2026-03-13'), day('2026-03-06'))).toEqual({ days: -7, workingDays: 5 })
  expect(['2026-12-31', '2027-01-01', '2027-01-04', '2024-12-30'].map((one) => weekOf(day(one)))).toEqual([
    53, 53, 1, 1,
  ])
})

test('a connector reaches it, gets dates and is told of wrong ones', async () => {
  const router = new Router()
  addDateService(router)
  const server = new LocalServer(0, { answer: (request) => router.handle(request) })
  await server.open()
  const connection = await McpConnection.open(
    connectionTo({ transport: 'http', url: `${server.url}${DATE_SERVICE_PATH}` }),
  )
  const ask = async (start: string) =>
    connection.callTool('date-after', { start, amount: 10, unit: 'working days' })
  expect((await ask('2026-03-02')).text).toBe('Monday, March 16, 2026 (2026-03-16, week 12)')
  expect((await ask('2026-02-30')).isFailed).toBe(true)
  await connection.close()
  await server.close()
})
