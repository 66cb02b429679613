import { afterEach, expect, test, vi } from 'vitest'
import { runPhases } from './phases.ts'

afterEach(() => vi.useRealTimers())

test('phases wait for each other, past steps that fail or never end', async () => {
  vi.useFakeTimers()
  const events: string[] = []
  const phases = {
    first: [
      ['A was not done', () => Promise.reject(new Error('a'))],
      [
        'B was not done',
        () => {
          throw new Error('b')
        },
      ],
      ['C was not done', () => new Promise(() => {})],
      ['D was not done', async (name: string) => events.push(`d for ${name}`)],
    ],
    second: [['E was not done', () => events.push('e')]],
  } as const
  const done = runPhases<[string]>(
    phases,
    (failure, reason) => events.push(`${failure}: ${(reason as Error).message}`),
    'ada',
  )
  await vi.advanceTimersByTimeAsync(9000)
  expect(events).toEqual(['B was not done: b', 'd for ada', 'A was not done: a'])
  await vi.advanceTimersByTimeAsync(1000)
  await done
  expect(events.slice(3)).toEqual(['C was not done: timeout', 'e'])
})
