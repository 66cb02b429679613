import { expect, test } from 'vitest'
import { PageField, QUESTION } from './protocol.ts'
import { LOOK_EVERY_MS, Standstill } from './standstill.ts'

const memoryOf = (...values: number[]) => {
  const memory = new Int32Array(new SharedArrayBuffer(12))
  memory.set(values)
  return memory
}

test('a page that holds everything up is ended, and no other one', () => {
  const memory = memoryOf()
  const ended: number[] = []
  const standstill = new Standstill(memory, (processId) => ended.push(processId))
  const [quiet, loud, louder] = [memoryOf(11), memoryOf(12), memoryOf(13)]
  for (const [id, page] of [quiet, loud, louder].entries()) standstill.follow(id, page)
  /** So many seconds in which no window answers, and so much is heard of the pages at each look. */
  const stand = (seconds: number, news: readonly number[] = []) => {
    for (let look = 0; look < (seconds * 1000) / LOOK_EVERY_MS; look++) {
      for (const [at, page] of [quiet, loud, louder].entries())
        Atomics.add(page, PageField.news, news[at] ?? 0)
      standstill.look()
    }
  }
  let question = 0
  const ask = () => {
    Atomics.store(memory, QUESTION, ++question)
    standstill.look()
  }
  ask()
  stand(60)
  expect(ended, 'a busy computer is no fault of a page').toEqual([])
  for (let second = 0; second < 5; second++) {
    ask()
    stand(0.5, [0, 50, 100])
  }
  expect(ended, 'a page may do much as long as others are heard').toEqual([])
  stand(0.5, [0, 50, 100])
  expect(ended).toEqual([13])
  expect([quiet, loud, louder].map((page) => page[PageField.isEnded])).toEqual([0, 0, 1])
  stand(0.5, [0, 50])
  expect(ended, 'it takes a moment until all is well again').toEqual([13])
  stand(0.5, [0, 50])
  expect(ended).toEqual([13, 12])
  Atomics.store(memory, QUESTION, 0)
  standstill.look()
  Atomics.add(quiet, PageField.news, 40)
  ask()
  stand(1)
  expect(ended, 'a single address may be too much, and nothing is heard after it').toEqual([13, 12, 11])
  Atomics.store(memory, QUESTION, 0)
  stand(10, [100])
  expect(ended, 'nobody was asked').toEqual([13, 12, 11])
  ask()
  standstill.forget(0)
  stand(10, [100])
  expect(ended).toEqual([13, 12, 11])
})
