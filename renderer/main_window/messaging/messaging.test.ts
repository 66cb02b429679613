// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { subscribe } from '#shared/events'
import type { ToldList } from '#shared/ipc'
import {
  getOS,
  isWindows,
  latestList,
  onRendererEvent,
  relayRendererEventsToLocalBus,
  useAnswer,
} from './index.ts'

let main: FakeBridge
beforeEach(() => {
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
})

const undo: (() => void)[] = []
afterEach(() => {
  for (const stop of undo.splice(0)) stop()
})

test('a message reaches its handler until the handler is removed', () => {
  const routes: string[] = []
  const stop = onRendererEvent('shell-navigate', (route) => routes.push(route))
  main.emit('shell-navigate', '/settings')
  stop()
  stop()
  main.emit('shell-navigate', '/devices')
  expect(routes).toEqual(['/settings'])
})

test('events of other windows are announced here, and none twice', () => {
  const seen: unknown[] = []
  undo.push(subscribe('tourStepChanged', (payload) => seen.push(payload)))
  const removals = relayRendererEventsToLocalBus(['tourStepChanged', 'tourPaused'], { current: 'me' })
  undo.push(...removals)

  const step = { scope: 'panel', stepIndex: 2 }
  main.emit('tourStepChanged', { ...step, initiator: 'another' })
  for (const payload of [{ ...step, initiator: 'me' }, step, null, true, 'text'])
    main.emit('tourStepChanged', payload)
  expect(seen).toEqual([{ ...step, initiator: 'another' }])

  removals[0]?.()
  main.emit('tourStepChanged', { ...step, initiator: 'another' })
  expect(seen).toHaveLength(1)
})

test.each([
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)', 'MacOS'],
  ['Mozilla/5.0 (Windows NT 10.0; Win64; x64)', 'Windows'],
  ['Mozilla/5.0 (X11; CrOS x86_64 14541.0.0)', 'ChromeOS'],
  ['Mozilla/5.0 (X11; Linux x86_64)', 'generic'],
])('the browser "%s" runs on %s', (userAgent, system) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  expect(getOS()).toBe(system)
  expect(isWindows()).toBe(system === 'Windows')
})

test('of several answers the one to the newest question counts, whichever comes last', async () => {
  const answers: ((title: string) => void)[] = []
  const ask = () => new Promise<string>((resolve) => answers.push(resolve))
  const { result, rerender } = renderHook((key: string) => useAnswer('projects-changed', ask, key), {
    initialProps: 'first',
  })
  const give = (question: number, title: string) => act(async () => answers[question]?.(title))
  main.emit('projects-changed')
  await give(1, 'new')
  await give(0, 'old')
  expect(result.current).toBe('new')
  rerender('second')
  expect(result.current).toBeUndefined()
  await give(2, 'other')
  expect(result.current).toBe('other')
})

test('a list that has not changed stays as it came, also when answers cross', async () => {
  const answers: ((list: ToldList<string> | null) => void)[] = []
  const asked: (number | undefined)[] = []
  const load = latestList((known) => {
    asked.push(known)
    return new Promise<ToldList<string> | null>((resolve) => answers.push(resolve))
  })
  const first = load()
  answers[0]?.({ number: 1, entries: ['tea'] })
  expect(await first).toEqual({ answer: ['tea'] })
  const [overtaken, second] = [load(), load()]
  answers[1]?.({ number: 2, entries: ['milk'] })
  await overtaken
  // It was asked before that one came, and is about the first list.
  answers[2]?.(null)
  expect(await second).toEqual({ answer: ['tea'] })
  expect(asked).toEqual([undefined, 1, 1])
})
