// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { followProfileChanges, useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { useEditProfileStore } from './edit-profile-store.ts'
import { ProfileLayout } from './profile-layout.tsx'
import { UnsavedProfileDialog } from './unsaved-profile-dialog.tsx'

const editor = useEditProfileStore.getState()
const name = () => useEditProfileStore.getState().name
const [games, mail] = [sampleProfile('Games'), sampleProfile('Mail')]

let cloud: FakeCloud
let end: () => void
beforeEach(() => {
  useCurrentUserStore.setState({ signalRConnected: true })
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  cloud = new FakeCloud()
    .answer(profileEndpoints.createProfile, ({ content }) => ({ ...structuredClone(content), id: 'new' }))
    .answer(profileEndpoints.updateProfile, ({ content, params }) => ({
      ...structuredClone(content),
      id: params.profileId,
    }))
  useProfilesStore.getState().clearProfiles()
  editor.unloadProfile()
  end = followProfileChanges()
  for (const profile of [games, mail]) useProfilesStore.getState().addProfile(profile)
})
afterEach(() => {
  end()
  cleanup()
  vi.restoreAllMocks()
})

const visit = (path: string) => {
  setI18n(i18n)
  const pages = [
    { index: true, element: <UnsavedProfileDialog /> },
    { path: 'advanced', element: <UnsavedProfileDialog asksOnlyOutside /> },
    { path: 'advanced/keybindings', element: <UnsavedProfileDialog /> },
  ]
  const router = createMemoryRouter(
    [
      {
        element: <ProfileLayout />,
        children: [
          { path: '/profiles/create', children: pages },
          { path: '/profiles/edit/:profileId', children: pages },
        ],
      },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: [path] },
  )
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return {
    go: async (to: string) => {
      await act(() => router.navigate(to))
      return router.state.location.pathname
    },
    path: () => router.state.location.pathname,
  }
}
const type = (text: string) =>
  act(() => {
    editor.updateName(text)
    editor.setHasChanges(true)
  })
const press = (button: string) => fireEvent.click(screen.getByRole('button', { name: button }))

test('the editor holds the profile of the route, and its newest version while nothing was changed', async () => {
  const { go } = visit('/profiles/edit/games')
  expect(name()).toBe('Games')
  act(() => useProfilesStore.getState().updateProfile({ ...games, name: 'Old games' }))
  expect(name()).toBe('Old games')
  await go('/profiles/edit/mail')
  expect(name()).toBe('Mail')
  await go('/profiles/edit/unknown')
  expect(useEditProfileStore.getState()).toMatchObject({ isLoaded: false, id: undefined, name: '' })
  expect(screen.getByRole('alert').textContent).toBe('No app controls found')
  act(() => useProfilesStore.getState().addProfile(sampleProfile('Unknown')))
  expect(name()).toBe('Unknown')
})

test('the page of new profiles keeps a copy, and what was saved there; otherwise it starts blank', async () => {
  editor.updateProfileState(editor.getClonedProfile(games, 'games', 'My games'))
  const { go } = visit('/profiles/create')
  expect(name()).toBe('My games')
  await act(() => editor.saveChanges())
  expect([name(), useEditProfileStore.getState().id]).toEqual(['My games', 'new'])
  await go('/profiles/edit/games')
  await go('/profiles/create')
  expect([name(), useEditProfileStore.getState().id]).toEqual(['', undefined])
})

test('unsaved work is never replaced, and gone once somebody leaves without saving it', async () => {
  const { go, path } = visit('/profiles/edit/games')
  type('My games')
  act(() => useProfilesStore.getState().updateProfile({ ...games, name: 'Theirs' }))
  expect(name()).toBe('My games')
  expect(await go('/profiles/edit/mail')).toBe('/profiles/edit/games')
  press('Exit without saving')
  await waitFor(() => expect(path()).toBe('/profiles/edit/mail'))
  await waitFor(() => expect(name()).toBe('Mail'))
  await go('/profiles/edit/games')
  expect([name(), cloud.callsOf(profileEndpoints.updateProfile)]).toEqual(['Theirs', []])
})

test('edits that were left without saving are gone on the other pages of the profile too', async () => {
  const { go, path } = visit('/profiles/edit/games/advanced/keybindings')
  type('My games')
  expect(await go('/profiles/edit/games')).toBe('/profiles/edit/games/advanced/keybindings')
  press('Exit without saving')
  await waitFor(() => expect(path()).toBe('/profiles/edit/games'))
  expect(useEditProfileStore.getState()).toMatchObject({ name: 'Games', hasChanges: false })
})

test('pages without a save of their own ask only when the profile is left', async () => {
  const { go } = visit('/profiles/edit/games/advanced')
  type('My games')
  expect(await go('/profiles')).toBe('/profiles/edit/games/advanced')
  press('Close')
  expect([await go('/profiles/edit/games'), name()]).toEqual(['/profiles/edit/games', 'My games'])
})

test('a page is left once its profile is saved, and kept when that fails', async () => {
  const { go, path } = visit('/profiles/edit/games')
  type('My games')
  await go('/profiles')
  cloud.answer(profileEndpoints.updateProfile, ApiResult.NoResponse())
  press('Save and Exit')
  await waitFor(() => expect(console.error).toHaveBeenCalled())
  expect([path(), name()]).toEqual(['/profiles/edit/games', 'My games'])
  cloud.answer(profileEndpoints.updateProfile, ({ content }) => ({
    ...structuredClone(content),
    id: 'games',
  }))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  await go('/profiles')
  press('Save and Exit')
  await waitFor(() => expect(path()).toBe('/profiles'))
  expect(useProfilesStore.getState().profiles.map((profile) => profile.name)).toContain('My games')
})

test('whoever changed a profile that another device saved meanwhile is asked which version stays', async () => {
  visit('/profiles/edit/games')
  type('Mine')
  act(() => useProfilesStore.getState().updateProfile({ ...games, name: 'Theirs' }))
  let save = Promise.resolve({})
  act(() => {
    save = editor.saveChanges()
  })
  press('Use the other version')
  await act(() => save)
  expect([name(), screen.queryByRole('dialog')]).toEqual(['Theirs', null])
})
