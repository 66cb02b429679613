// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ProfileLayout, UnsavedProfileDialog, useEditProfileStore } from '#renderer/controls/profile-editor'
import { followProfileChanges, useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'
import { ProfileOptionsPopover } from './index.ts'

const editor = useEditProfileStore.getState()

let end: () => void
beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  new FakeCloud()
    .answer(profileEndpoints.deleteProfile, {})
    .answer(profileEndpoints.updateProfile, ({ content, params }) => ({
      ...structuredClone(content),
      id: params.profileId,
    }))
  useProfilesStore.getState().clearProfiles()
  useCurrentUserStore.setState({ signalRConnected: true })
  editor.unloadProfile()
  end = followProfileChanges()
})
afterEach(() => {
  end()
  cleanup()
  vi.restoreAllMocks()
})

const open = (profile: UserDeviceProfile) => {
  setI18n(i18n)
  useProfilesStore.getState().addProfile(profile)
  const page = (
    <>
      <ProfileOptionsPopover />
      <UnsavedProfileDialog />
    </>
  )
  const router = createMemoryRouter(
    [
      {
        element: <ProfileLayout />,
        children: [
          { path: '/profiles/create', element: <UnsavedProfileDialog /> },
          { path: '/profiles/edit/:profileId', element: page },
        ],
      },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: [`/profiles/edit/${profile.id}`] },
  )
  render(
    <ThemeContextLoader>
      <RouterProvider router={router} />
    </ThemeContextLoader>,
  )
  return router
}
const choose = async (option: string, answer: string) => {
  fireEvent.click(screen.getByRole('button', { name: 'Options' }))
  fireEvent.click(await screen.findByRole('menuitem', { name: option }))
  await act(async () => fireEvent.click(await screen.findByRole('button', { name: answer })))
}
const rename = (name: string) =>
  act(() => {
    editor.updateName(name)
    editor.setHasChanges(true)
  })

test('a copy loses no edits: they are saved before it takes their place', async () => {
  const router = open(sampleProfile('Games'))
  rename('My games')
  await choose('Copy App Controls', 'Yes, create a copy')
  await waitFor(() => expect(useEditProfileStore.getState().name).toBe('My games (copy)'))
  expect(router.state.location.pathname).toBe('/profiles/create')
  expect(useEditProfileStore.getState()).toMatchObject({
    id: undefined,
    originatedByProfileId: 'games',
    hasChanges: true,
  })
  expect(useProfilesStore.getState().profiles.map(({ name }) => name)).toEqual(['My games'])
})

test('nobody is asked to save what they have just deleted', async () => {
  const router = open(sampleProfile('Games'))
  rename('My games')
  await choose('Delete App Controls', 'Yes, delete these app controls')
  await waitFor(() => expect(router.state.location.pathname).toBe('/profiles'))
  expect(useProfilesStore.getState().profiles).toEqual([])
})
