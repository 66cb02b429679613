// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { followProfileChanges, useProfilesStore, usePublicProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { followVisits } from '#renderer/navigation'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { ProfileWizardPage, PublicProfilesPage } from './index.ts'

const all = Array.from({ length: 30 }, (_, index) => sampleProfile(`App ${index}`, { isPublic: true }))

let cloud: FakeCloud
let end: () => void
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  useProfilesStore.getState().clearProfiles()
  usePublicProfilesStore.getState().clearProfiles()
  useEditProfileStore.getState().unloadProfile()
  end = followProfileChanges()
  cloud = new FakeCloud().answer(profileEndpoints.getPublicProfiles, ({ content }) =>
    all
      .filter(({ name }) => name.toLowerCase().includes(content.searchText ?? ''))
      .slice(content.skip, content.skip + (content.take ?? 25)),
  )
})
afterEach(() => {
  end()
  cleanup()
  vi.restoreAllMocks()
})

const open = (path: string) => {
  setI18n(i18n)
  const router = createMemoryRouter(
    [
      { path: '/public-profiles', element: <PublicProfilesPage /> },
      { path: '/public-profiles/generate', element: <ProfileWizardPage /> },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: [path] },
  )
  followVisits(router)
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return router
}
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })
const rows = () => screen.queryAllByRole('link', { name: /^App \d/ }).length
const asked = () => cloud.callsOf(profileEndpoints.getPublicProfiles).map(({ content }) => content)

test('leafs through the pages and back; only the first one offers to begin anew', async () => {
  open('/public-profiles')
  await waitFor(() => expect(rows()).toBe(24))
  button('Create from Scratch')
  expect([button('Previous').disabled, button('Next').disabled]).toEqual([true, false])
  fireEvent.click(button('Next'))
  await waitFor(() => expect(rows()).toBe(6))
  expect(screen.queryByRole('button', { name: 'Create from Scratch' })).toBeNull()
  expect([button('Previous').disabled, button('Next').disabled]).toEqual([false, true])
  fireEvent.click(button('Previous'))
  await waitFor(() => expect(rows()).toBe(24))
})

test('asks once somebody stops typing, and again for what was typed while an answer was on its way', async () => {
  let answer = (_: typeof all) => {}
  cloud.answer(
    profileEndpoints.getPublicProfiles,
    () =>
      new Promise<typeof all>((resolve) => {
        answer = resolve
      }),
  )
  open('/public-profiles')
  await waitFor(() => expect(asked()).toHaveLength(1))
  const field = screen.getByLabelText('Search App Controls by Name or Description')
  for (const value of ['App', 'App 29']) fireEvent.change(field, { target: { value } })
  await act(() => new Promise((resolve) => setTimeout(resolve, 400)))
  await act(async () => answer(all.slice(0, 24)))
  await waitFor(() => expect(asked()).toHaveLength(2))
  await act(async () => answer(all.slice(29)))
  await waitFor(() => expect(rows()).toBe(1))
  expect(asked().map(({ searchText }) => searchText)).toEqual(['', 'app 29'])
})

test('has controls written for a program, says what is missing, and leads to them', async () => {
  cloud.answer(profileEndpoints.generateUserDeviceProfile, ApiResult.NoResponse())
  const router = open('/public-profiles/generate')
  const alert = () => screen.getByRole('alert').textContent
  const generate = () => act(async () => fireEvent.click(button('Generate Controls')))
  await generate()
  expect(alert()).toBe('Please enter at least one app name')
  const app = screen.getByRole('combobox')
  fireEvent.change(app, { target: { value: 'Chess' } })
  fireEvent.blur(app)
  await generate()
  // What was typed is still there for the next try.
  await waitFor(() => expect(alert()).toBe('Error generating app controls'))
  expect(screen.getByRole<HTMLInputElement>('combobox').value).toBe('Chess')
  const wishes = 'One word for each piece'
  fireEvent.change(screen.getByRole('textbox', { name: /^Say what you want/ }), { target: { value: wishes } })
  // And for whoever looks something up on another page.
  await act(() => router.navigate('/elsewhere'))
  await act(() => router.navigate(-1))
  expect(screen.getByRole<HTMLInputElement>('combobox').value).toBe('Chess')
  screen.getByDisplayValue(wishes)
  cloud.answer(profileEndpoints.generateUserDeviceProfile, sampleProfile('Chess'))
  await generate()
  await act(async () => fireEvent.click(await screen.findByRole('link', { name: 'See my controls' })))
  await act(() => router.navigate(-1))
  expect(screen.getByRole<HTMLInputElement>('combobox').value, 'Those are made').toBe('')
  expect(screen.queryByDisplayValue(wishes)).toBeNull()
  await act(() => router.navigate(1))
  expect(router.state.location.pathname).toBe('/profiles/edit/chess')
  expect(useProfilesStore.getState().profiles.map(({ name }) => name)).toEqual(['Chess'])
})
