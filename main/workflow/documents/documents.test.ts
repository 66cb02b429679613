import { beforeEach, expect, test } from 'vitest'
import type { DocumentJob } from '#main/documentWorker'
import { FakeClock, fakeFork } from '#main/shell/testing'
import { DocumentProcesses } from './index.ts'

const MIB = 1024 * 1024
const job = (path: string): DocumentJob => ({ name: 'read-document', args: [path, 'pdf'] })

let clock: FakeClock
let forks: ReturnType<typeof fakeFork<DocumentJob>>
let memory: number
let documents: DocumentProcesses

beforeEach(() => {
  clock = new FakeClock()
  forks = fakeFork<DocumentJob>()
  memory = 100 * MIB
  documents = new DocumentProcesses({
    fork: () => Object.assign(forks.fork(), { pid: 2 ** 30 }),
    memoryBytesOf: () => memory,
    clock,
  })
})

const settle = () => new Promise<void>((resolve) => setImmediate(resolve))
const read = (path: string, signal = new AbortController().signal) => {
  const answer = documents.run(job(path), signal)
  return answer.catch((error: Error) => error.message)
}
const start = async (index = -1) => {
  await settle()
  forks.processes.at(index)?.emit('message', { type: 'ready' })
  await settle()
}

test('one process does one job after the other, and goes when nobody needs it', async () => {
  const first = read('a.pdf')
  await start()
  forks.latest().emit('message', { type: 'failed', message: 'It is damaged.' })
  expect(await first).toBe('It is damaged.')
  const second = read('b.pdf')
  await settle()
  forks.latest().emit('message', { type: 'done', result: 'text' })
  expect(await second).toBe('text')
  expect([forks.processes.length, forks.latest().received]).toEqual([1, [job('a.pdf'), job('b.pdf')]])
  await clock.pass(60_000)
  expect(forks.latest().killed).toBe(1)
})

test.each([
  ['stopped', async (control: AbortController) => control.abort(new Error('Workflow stopped'))],
  ['takes too long', () => clock.pass(130_000)],
  [
    'more memory',
    () => {
      memory = 4000 * MIB
      return clock.pass(1000)
    },
  ],
  ['damaged', async () => forks.latest().emit('exit', 134)],
])('a bad job (%s) ends with its process, and the next one gets another', async (text, happen) => {
  const control = new AbortController()
  const bad = read('bad.pdf', control.signal)
  await start()
  await happen(control)
  expect(await bad).toContain(text)
  memory = 0
  const ended = forks.latest()
  const good = read('good.pdf')
  await start()
  ended.emit('exit', 143)
  forks.latest().emit('message', { type: 'done', result: 'text' })
  expect(await good).toBe('text')
  expect(forks.processes).toHaveLength(2)
})

test('a process that hangs at its start is given up', async () => {
  const first = read('a.pdf')
  await settle()
  await clock.pass(31_000)
  expect(await first).toBe('The process for documents did not start.')
  const second = read('b.pdf')
  await start()
  forks.latest().emit('message', { type: 'done', result: 'text' })
  expect(await second).toBe('text')
})

test('three jobs run side by side, and a fourth that is stopped while it waits holds up nobody', async () => {
  const control = new AbortController()
  const slow = ['a', 'b', 'c'].map((path) => read(path))
  const stopped = read('d', control.signal)
  const last = read('e')
  for (const index of [0, 1, 2]) await start(index)
  control.abort(new Error('Workflow stopped'))
  expect(await stopped).toBe('Workflow stopped')
  forks.processes[1]?.emit('message', { type: 'done', result: 'b' })
  expect(await slow[1]).toBe('b')
  await settle()
  expect(forks.processes.map(({ received }) => received.length)).toEqual([1, 2, 1])
  forks.processes[1]?.emit('message', { type: 'done', result: 'e' })
  expect(await last).toBe('e')
})
