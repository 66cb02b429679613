// @vitest-environment happy-dom
import { act, cleanup, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/session'
import { show } from '../testing/show.tsx'
import { AlertSnackbar, BannerCard, BannerList, InfoBanner } from './index.ts'

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
  useAlertsStore.setState(useAlertsStore.getInitialState())
})

test('a toast is told once, however many layouts show toasts', () => {
  const { update } = show([<AlertSnackbar key="outer" />, <AlertSnackbar key="inner" />])
  act(() => useAlertsStore.setState({ error: 'Not saved', success: '', warning: 'Careful' }))
  const told = () => screen.getAllByRole('alert').map(({ textContent }) => textContent)
  expect(told()).toEqual(['Not saved', 'Careful'])
  update([<AlertSnackbar key="inner" />])
  expect(told()).toEqual(['Not saved', 'Careful'])
})

test('the list tells of a lost network for as long as it is lost', () => {
  const onLine = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  show(<BannerList />)
  screen.getByRole('heading', { name: 'Wi-Fi is disconnected.' })
  onLine.mockReturnValue(true)
  act(() => void window.dispatchEvent(new Event('online')))
  expect(screen.queryByRole('heading')).toBeNull()
})

test('banners without the words that they need show nothing', () => {
  show(
    <>
      <BannerCard subtitle="No title" />
      <BannerCard title="Title" subtitleAction="No subtitle" />
      <InfoBanner title="Alone" />
    </>,
  )
  expect(screen.getAllByText(/./).map(({ textContent }) => textContent)).toEqual(['Title'])
})
