// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react'
import { afterEach, expect, test } from 'vitest'
import { useAuthStore } from '#renderer/session'
import { FakeBridge } from '#renderer/testing'
import { MainProcessSync } from './main-process-sync.ts'

afterEach(cleanup)

test('the main process hears of every renewal, also when the refresh token stays the same', () => {
  const main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  render(<MainProcessSync />)
  const renew = (accessToken: string | null) =>
    act(() => useAuthStore.setState({ accessToken, refreshToken: 'refresh' }))
  for (const token of [null, 'first', 'second']) renew(token)
  const told = main.sent.filter(({ channel }) => channel === 'session-updated').map(({ args }) => args[0])
  expect(told).toMatchObject([
    { access_token: 'first' },
    { access_token: 'second', refresh_token: 'refresh' },
  ])
})
