// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AccountPiece } from '#renderer/session'
import { ApiResult } from '#shared/cloud'
import { AccountLoad } from './account-load.ts'

const hasAccess = vi.fn()
const renewAccess = vi.fn()
let log: string[]

/** A piece whose cloud gives each of the answers once, and then the last one for ever. */
const piece = (name: string, ...answers: (ApiResult | number)[]): AccountPiece => ({
  name,
  async fromCloud() {
    log.push(`${name} from the cloud`)
    const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? ApiResult.Ok()
    if (typeof answer !== 'number') return answer
    await new Promise((resolve) => setTimeout(resolve, answer))
    log.push(`${name} came late`)
    return ApiResult.Ok()
  },
  fromStorage: () => log.push(`${name} from storage`),
})
/** Each of them needs the one before it, unless they are given together. */
const loadOf = (...rounds: (AccountPiece | AccountPiece[])[]) =>
  new AccountLoad(
    rounds.map((round) => [round].flat()),
    { hasAccess, renewAccess },
  )
const within = async (ms: number, loading: Promise<void>) => {
  let isDone = false
  void loading.then(() => {
    isDone = true
  })
  await vi.advanceTimersByTimeAsync(ms)
  return isDone
}

beforeEach(() => {
  vi.useFakeTimers()
  log = []
  hasAccess.mockReturnValue(true)
  renewAccess.mockResolvedValue(true)
})
afterEach(() => {
  vi.useRealTimers()
})

test('pieces come one after the other; what one lacks doesn’t keep the cloud’s others away', async () => {
  const load = loadOf(piece('a', 10), piece('b', ApiResult.Unexpected(), ApiResult.Ok()), piece('c'))
  expect(await within(20, load.load(performance.now()))).toBe(true)
  expect(log).toEqual([
    'a from the cloud',
    'a came late',
    'b from the cloud',
    'b from storage',
    'c from the cloud',
  ])
  log = []
  await load.catchUp()
  expect(log).toEqual(['b from the cloud'])
})

test('after one silence everything else is taken from storage at once', async () => {
  const load = loadOf(piece('a', ApiResult.NoResponse(), ApiResult.Ok()), piece('b'), piece('c'))
  expect(await within(0, load.load(performance.now()))).toBe(true)
  expect(log).toEqual(['a from the cloud', 'a from storage', 'b from storage', 'c from storage'])
  log = []
  await load.catchUp()
  expect(log).toEqual(['a from the cloud', 'b from the cloud', 'c from the cloud'])
})

test('a late cloud is left behind 15 s after the wait began, and its answer still counts', async () => {
  const load = loadOf(piece('a', 8000), piece('b', 9000), piece('c'))
  const loading = load.load(performance.now() - 5000)
  expect(await within(8999, loading)).toBe(false)
  expect(await within(1, loading)).toBe(true)
  expect(log).toEqual([
    'a from the cloud',
    'a came late',
    'b from the cloud',
    'b from storage',
    'c from storage',
  ])
  log = []
  expect(await within(10_000, load.catchUp())).toBe(true)
  expect(log).toEqual(['b came late', 'c from the cloud'])
})

test('pieces of one round are asked for together, and one silence is enough for all of them', async () => {
  const load = loadOf([piece('a', 8000), piece('b', 9000)], piece('c'))
  expect(await within(9000, load.load(performance.now()))).toBe(true)
  const asked = ['a from the cloud', 'b from the cloud']
  expect(log.splice(0)).toEqual([...asked, 'a came late', 'b came late', 'c from the cloud'])

  const silent = loadOf([piece('a', 8000), piece('b', ApiResult.NoResponse(), ApiResult.Ok())], piece('c'))
  expect(await within(0, silent.load(performance.now()))).toBe(true)
  expect(log.splice(0).toSorted()).toEqual(
    [...asked, 'a from storage', 'b from storage', 'c from storage'].toSorted(),
  )
  expect(await within(8000, silent.catchUp())).toBe(true)
  expect(log).toEqual(['a came late', 'b from the cloud', 'c from the cloud'])
})

test('without access nobody is asked before the session is renewed', async () => {
  hasAccess.mockReturnValue(false)
  renewAccess.mockResolvedValueOnce(false)
  const load = loadOf(piece('a'))
  await load.load(performance.now())
  const catchingUp = load.catchUp()
  await vi.advanceTimersByTimeAsync(4999)
  expect(log).toEqual(['a from storage'])
  expect(await within(1, catchingUp)).toBe(true)
  expect(log).toEqual(['a from storage', 'a from the cloud'])
})

test('coming back online ends the pause between two tries; a stop ends it for good', async () => {
  const load = loadOf(piece('a', ApiResult.Offline()))
  await load.load(performance.now())
  const catchingUp = load.catchUp()
  await vi.advanceTimersByTimeAsync(0)
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(0)
  expect(log.filter((line) => line === 'a from the cloud')).toHaveLength(3)
  load.stop()
  await catchingUp
  await vi.advanceTimersByTimeAsync(600_000)
  expect(log.filter((line) => line === 'a from the cloud')).toHaveLength(3)
})

test('a refresh fetches everything once more, also while the last one still tries', async () => {
  const load = loadOf(
    piece('a', ApiResult.Ok()),
    piece('b', ApiResult.NoResponse(), ApiResult.NoResponse(), ApiResult.Ok()),
  )
  await load.load(performance.now())
  void load.catchUp()
  await vi.advanceTimersByTimeAsync(0)
  log = []
  load.refresh()
  await vi.advanceTimersByTimeAsync(0)
  expect(log).toEqual(['a from the cloud', 'b from the cloud'])
})
