import { PassThrough } from 'node:stream'
import { afterEach, expect, test, vi } from 'vitest'
import { Connection } from './connection.ts'

afterEach(() => vi.useRealTimers())

test('a listener that throws keeps no answer behind it from whoever waits', async () => {
  vi.useFakeTimers({ toFake: ['setImmediate'] })
  const output = new PassThrough()
  const connection = new Connection(new PassThrough(), output)
  connection.listen('page', () => {
    throw new Error('a broken listener')
  })
  const answer = connection.send('Page.enable')
  const messages = [
    { method: 'Page.loaded', sessionId: 'page' },
    { id: 1, result: { isDone: true } },
  ]
  output.write(messages.map((message) => `${JSON.stringify(message)}\0`).join(''))
  expect(await answer).toEqual({ isDone: true })
  expect(() => vi.runAllTimers()).toThrow('a broken listener')
})
