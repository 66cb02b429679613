// @vitest-environment happy-dom
import { act, cleanup, fireEvent, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { show } from '../testing/show.tsx'
import { YouTubeEmbed } from './index.ts'

/** Where the embeds wait to come into view. */
const waiting = new Set<() => void>()
class FakeObserver {
  readonly #seen: () => void
  constructor(callback: (entries: { isIntersecting: boolean }[]) => void) {
    this.#seen = () => callback([{ isIntersecting: true }])
  }
  observe = () => waiting.add(this.#seen)
  disconnect = () => waiting.delete(this.#seen)
}
const scrollIntoView = () =>
  act(() => {
    for (const seen of [...waiting]) seen()
  })

const network = vi.spyOn(navigator, 'onLine', 'get')
const goOnline = (isOnline: boolean) => {
  network.mockReturnValue(isOnline)
  act(() => window.dispatchEvent(new Event(isOnline ? 'online' : 'offline')))
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('IntersectionObserver', FakeObserver)
  network.mockReturnValue(true)
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const player = (title: string) => screen.queryByTitle<HTMLIFrameElement>(title)?.src
const play = (nth = 0) =>
  fireEvent.click(screen.getAllByRole('button', { name: 'Play' })[nth] ?? document.body)

test('the site is asked for nothing until the video is in sight, and for less when that fails', () => {
  show(<YouTubeEmbed videoId="a/b" title="Demo" />)
  expect(screen.queryByRole('img')).toBeNull()
  scrollIntoView()
  const picture = screen.getByRole<HTMLImageElement>('img', { name: 'Demo' })
  expect(picture.src).toContain('/vi/a%2Fb/hqdefault.jpg')
  fireEvent.error(picture)
  expect(picture.src).toContain('/vi/a%2Fb/default.jpg')
  fireEvent.error(picture)
  expect(screen.queryByRole('img')).toBeNull()
  play()
  expect(player('Demo')).toContain('/embed/a%2Fb?')
})

test('a player that loads in time stays; another waits at the standard host for a press', () => {
  show(<YouTubeEmbed videoId="a" title="Demo" />)
  scrollIntoView()
  play()
  expect(player('Demo')).toMatch(/nocookie\.com.*&autoplay=1$/)
  fireEvent.load(screen.getByTitle('Demo'))
  act(() => vi.advanceTimersByTime(60_000))
  expect(player('Demo')).toContain('nocookie')

  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  fireEvent.click(screen.getByRole('button', { name: 'Watch on YouTube' }))
  expect(open).toHaveBeenCalledWith(expect.stringMatching(/\/watch\?v=a$/), '_blank', 'noopener,noreferrer')

  play()
  act(() => vi.advanceTimersByTime(1499))
  expect(player('Demo')).toContain('nocookie')
  act(() => vi.advanceTimersByTime(1))
  expect(player('Demo')).toMatch(/www\.youtube\.com.*&autoplay=0$/)
})

test('one video plays at a time, but the same one may play twice', () => {
  show(
    <>
      <YouTubeEmbed videoId="a" title="A" />
      <YouTubeEmbed videoId="a" title="A again" />
      <YouTubeEmbed videoId="b" title="B" />
    </>,
  )
  scrollIntoView()
  play()
  play()
  expect([player('A'), player('A again')].every(Boolean)).toBe(true)
  play()
  expect(player('B')).toBeTruthy()
  expect(player('A') ?? player('A again')).toBeUndefined()
})

test('without a network or a video it says so', () => {
  const { update } = show(<YouTubeEmbed videoId="a" title="Demo" />)
  scrollIntoView()
  play()
  goOnline(false)
  expect(player('Demo')).toBeUndefined()
  screen.getByText('Offline')
  goOnline(true)
  expect(player('Demo')).toBeTruthy()

  update(<YouTubeEmbed videoId="" title="Demo" verbose />)
  screen.getByText('Video Unavailable')
})
