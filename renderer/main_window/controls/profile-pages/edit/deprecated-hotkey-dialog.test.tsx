// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ProfileLayout, useEditProfileStore } from '#renderer/controls/profile-editor'
import { followProfileChanges, useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'
import { DeprecatedHotkeyDialog } from './deprecated-hotkey-dialog.tsx'

const editor = useEditProfileStore.getState()

let cloud: FakeCloud
let end: () => void
beforeEach(() => {
  useCurrentUserStore.setState({ signalRConnected: true })
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  cloud = new FakeCloud().answer(profileEndpoints.updateProfile, ({ content, params }) => ({
    ...structuredClone(content),
    id: params.profileId,
  }))
  useProfilesStore.getState().clearProfiles()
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
  const router = createMemoryRouter(
    [
      {
        element: <ProfileLayout />,
        children: [{ path: '/profiles/edit/:profileId', element: <DeprecatedHotkeyDialog /> }],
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
}

test('buttons of the older form all get their macros, and those without one go', async () => {
  const macro = (id: string) => ({ id, name: id, commands: [id], events: [] })
  const button = (id: string) => ({ command: id, displayName: id, localId: `${id} button`, macroLocalId: id })
  open(
    sampleProfile('Games', {
      configuration: { macros: [macro('jump'), macro('run')], hotkeys: ['jump', 'run', 'gone'].map(button) },
    }),
  )
  await act(async () => fireEvent.click(await screen.findByRole('button', { name: "Let's do it!" })))
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  const [saved] = cloud.callsOf(profileEndpoints.updateProfile)
  expect(saved?.content.configuration).toMatchObject({
    macros: [{ commands: ['jump', 'hotkey_jump'] }, { commands: ['run', 'hotkey_run'] }],
    hotkeys: [{ command: 'hotkey_jump' }, { command: 'hotkey_run' }],
  })
  expect(useEditProfileStore.getState()).toMatchObject({ hasChanges: false, isDeprecatedHotkey: false })
})
