// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, within } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { selectInterests, useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleUser } from '#renderer/testing'
import { useTourStore } from '#renderer/tour'
import { accountEndpoints, type UserAccount } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { InterestsPage } from './interests-page.tsx'
import { SeeMeInActionPage } from './see-me-page.tsx'

setI18n(i18n)
afterEach(cleanup)

let cloud: FakeCloud
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  cloud = new FakeCloud()
  const introduction = { isCompleted: false, interests: [] }
  useCurrentUserStore.setState({ currentUser: { ...sampleUser, introduction } })
})

test('nobody waits for a slow cloud, or is taken elsewhere by its late answer', async () => {
  let answer = (_: UserAccount) => {}
  const save = vi.fn(
    () =>
      new Promise<UserAccount>((resolve) => {
        answer = resolve
      }),
  )
  cloud.answer(accountEndpoints.completeIntroduction, save)
  const router = createMemoryRouter(
    [
      { path: '/my-interests', Component: InterestsPage },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: ['/my-interests'] },
  )
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  fireEvent.click((await screen.findAllByRole('checkbox'))[0] as HTMLElement)
  fireEvent.click(screen.getAllByRole('button', { name: /1/ })[0] as HTMLElement)
  await expect.poll(() => router.state.location.pathname).toBe('/my-capabilities')
  expect(selectInterests(useCurrentUserStore.getState())).toHaveLength(1)
  await act(() => router.navigate('/settings'))
  const interests = selectInterests(useCurrentUserStore.getState())
  answer({ ...sampleUser, introduction: { isCompleted: true, interests: [...interests] } })
  await act(() => new Promise((done) => setTimeout(done, 50)))
  expect([router.state.location.pathname, save.mock.calls.length]).toEqual(['/settings', 1])
})

test('whoever chose no interests sees examples, too, and tries one behind the introduction', async () => {
  const routes = [{ path: '/see-me', Component: SeeMeInActionPage }, { path: '/' }]
  const router = createMemoryRouter(routes, { initialEntries: ['/see-me'] })
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  const name = 'Use Every Program Without Touching It'
  const card = await screen.findByRole('article', { name })
  fireEvent.click(within(card).getByRole('button'))
  await expect.poll(() => useTourStore.getState().tourKey).toBe('microphone')
  expect(router.state.location.pathname).toBe('/')
})
