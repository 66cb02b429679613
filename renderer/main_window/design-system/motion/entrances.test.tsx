// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AnimatedContainer, TypewriterText } from './index.ts'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

/** What follows from a timer is drawn when the time is up: go step by step. */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
const shown = (text: string) =>
  getComputedStyle(screen.getByText(text).parentElement ?? document.body).opacity

test('words come in one by one, and a new text begins again', async () => {
  const onComplete = vi.fn()
  const type = (text: string) => <TypewriterText text={text} wordComponent="b" onComplete={onComplete} />
  const { rerender, container } = render(type('Say  it'))
  expect(container.textContent?.trim()).toBe('Say it')

  await pass(150)
  expect([shown('Say'), shown('it')]).toEqual(['1', '0'])
  await pass(150)
  expect(shown('it')).toBe('1')
  await pass(319)
  expect(onComplete).not.toHaveBeenCalled()
  await pass(1)
  expect(onComplete).toHaveBeenCalledTimes(1)

  rerender(type(''))
  await pass(279)
  expect(onComplete).toHaveBeenCalledTimes(1)
  await pass(1)
  expect(onComplete).toHaveBeenCalledTimes(2)
})

test('children come in when it is their turn, and all again when there is one more', async () => {
  const onComplete = vi.fn()
  const show = (names: string[], trigger = true) => (
    <AnimatedContainer trigger={trigger} startDelay={1000} onComplete={onComplete}>
      {names.map((name) => (
        <p key={name}>{name}</p>
      ))}
      {null}
    </AnimatedContainer>
  )
  const { rerender } = render(show(['a', 'b'], false))
  await pass(5000)
  expect(shown('a')).toBe('0')

  rerender(show(['a', 'b']))
  await pass(1000)
  expect(shown('a')).not.toBe('0')
  await pass(539)
  expect(onComplete).not.toHaveBeenCalled()
  await pass(1)
  expect(onComplete).toHaveBeenCalledTimes(1)

  rerender(show(['a', 'b', 'c']))
  expect(shown('a')).toBe('0')
  await pass(1000 + 660)
  expect(onComplete).toHaveBeenCalledTimes(2)

  rerender(show([]))
  await pass(5000)
  expect(onComplete).toHaveBeenCalledTimes(2)
})
