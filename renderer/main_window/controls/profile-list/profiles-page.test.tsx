// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ProfileLayout, useEditProfileStore } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge, sampleProfile } from '#renderer/testing'
import { i18n } from '#shared/localization'
import { ProfilesPage } from './index.ts'

const mail = sampleProfile('Mail', { isPublic: true, interests: ['manage_organize'], platform: 'MacOS' })

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  useProfilesStore.getState().clearProfiles()
  useEditProfileStore.getState().unloadProfile()
  useProfilesStore.getState().addProfile(sampleProfile('Games', { platform: 'Windows' }))
  useProfilesStore.getState().setDefaultProfiles([mail])
})
afterEach(cleanup)

const open = () => {
  setI18n(i18n)
  const router = createMemoryRouter(
    [
      { path: '/profiles', element: <ProfilesPage /> },
      { element: <ProfileLayout />, children: [{ path: '/profiles/create', element: 'editor' }] },
    ],
    { initialEntries: ['/profiles'] },
  )
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return router
}

test('profiles of every system are listed, found by name, and narrowed to an interest until it is pressed again', () => {
  open()
  const names = () =>
    [...document.querySelectorAll('[aria-describedby], a, button')].flatMap(({ textContent }) =>
      ['Games (Custom)', 'Mail'].includes(textContent) ? [textContent] : [],
    )
  const interest = screen.getByRole('button', { name: 'Manage & Organize' })
  expect(names()).toEqual(['Games (Custom)', 'Mail'])
  fireEvent.click(interest)
  expect([names(), interest.getAttribute('aria-pressed')]).toEqual([['Mail'], 'true'])
  fireEvent.click(interest)
  fireEvent.change(screen.getByLabelText('Search App Controls by Name'), { target: { value: 'game' } })
  expect(names()).toEqual(['Games (Custom)'])
  fireEvent.change(screen.getByLabelText('Search App Controls by Name'), { target: { value: 'xyz' } })
  screen.getByText('No results found for your search.')
})

test('a ready-made profile opens as a copy that is not saved; one of the account opens itself', async () => {
  // Somebody may have looked at another one before.
  useEditProfileStore.getState().setIsPreview(true)
  const router = open()
  expect(screen.getByRole('link', { name: 'Games (Custom)' }).getAttribute('href')).toBe(
    '#/profiles/edit/games',
  )
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Mail' })))
  expect(router.state.location.pathname).toBe('/profiles/create')
  expect(useEditProfileStore.getState()).toMatchObject({
    id: undefined,
    name: 'Mail',
    originatedByProfileId: 'mail',
    hasChanges: false,
    isPreview: false,
  })
})
