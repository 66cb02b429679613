// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { createMemoryRouter, RouterProvider } from 'react-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useEditProfileStore } from '#renderer/controls/profile-editor'
import { useProfilesStore } from '#renderer/controls/profiles'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge, FakeCloud, sampleProfile } from '#renderer/testing'
import { ApiResult, profileEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { i18n } from '#shared/localization'
import { PublicProfileCustomizePage, ShareProfilePage } from './index.ts'

const letters: UserDeviceProfile = {
  name: 'Letters',
  originatedByProfileId: 'origin',
  configuration: {
    macros: [
      {
        name: 'Address',
        commands: ['My Address'],
        events: [{ eventType: 'Type', typedPhrase: '12 Harbour Lane' }],
      },
      { name: 'Greeting', commands: ['dear sir'], events: [{ eventType: 'Type', typedPhrase: 'Dear Sir' }] },
    ],
    dictationCommands: ['write'],
  },
}
const shares = [
  { id: '1', accessCode: 'a', createdDate: '2026-03-05T12:00:00Z', isDisabled: false },
  { id: '2', accessCode: 'b', createdDate: '2026-03-06T12:00:00Z', isDisabled: true },
]

const copyText = vi.fn<(text: string) => void>()
let cloud: FakeCloud
beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  Object.assign(window, { norvanta: new FakeBridge({ 'computer-copy-text': copyText }) })
  localStorage.clear()
  useProfilesStore.getState().clearProfiles()
  useEditProfileStore.getState().unloadProfile()
  cloud = new FakeCloud()
    .answer(profileEndpoints.openSharedProfile, letters)
    .answer(profileEndpoints.getProfileShares, shares)
    .answer(profileEndpoints.disableProfileShare, {})
    .answer(profileEndpoints.shareProfile, { ...shares[0], accessCode: 'new code' })
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

const open = async (path: string) => {
  setI18n(i18n)
  const router = createMemoryRouter(
    [
      { path: '/profileshare/copy/:shareCode', element: <PublicProfileCustomizePage /> },
      { path: '/public-profiles/preview/:profileId', element: <PublicProfileCustomizePage /> },
      { path: '/profiles/edit/:profileId/advanced/share', element: <ShareProfilePage /> },
      { path: '*', element: 'elsewhere' },
    ],
    { initialEntries: [path] },
  )
  await act(async () => {
    render(
      <ThemeContextLoader>
        <RouterProvider router={router} />
      </ThemeContextLoader>,
    )
  })
  return router
}
const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))

test("a stranger's controls show every step at once, are searched in any case, and become one's own copy", async () => {
  useProfilesStore.getState().addProfile(sampleProfile('Letters'))
  const router = await open('/profileshare/copy/first')
  await screen.findByText('12 Harbour Lane')
  screen.getByText('Dear Sir')
  fireEvent.change(screen.getByRole('searchbox'), { target: { value: 'MY ADD' } })
  expect(screen.queryByText('Dear Sir')).toBeNull()
  screen.getByText('12 Harbour Lane')

  await press('Customize App Controls')
  expect(router.state.location.pathname).toBe('/profiles/create')
  expect(useEditProfileStore.getState()).toMatchObject({
    id: undefined,
    // Ben has some of that name already.
    name: 'Letters 2',
    originatedByProfileId: 'origin',
    hasChanges: true,
    isPreview: false,
  })
})

test('a typed text hides neither its last line break nor the order of its letters', async () => {
  const typedPhrase = 'delete\u202e  all\r\n'
  const macros = [{ commands: ['hello'], events: [{ eventType: 'Type' as const, typedPhrase }] }]
  cloud.answer(profileEndpoints.openSharedProfile, { name: 'Hello', configuration: { macros } })
  await open('/profileshare/copy/hidden')
  await waitFor(() => expect(document.querySelector('strong')?.textContent).toBe('delete\ufffd  all↵'))
})

test.each([
  ['a link that is used up', ApiResult.NotFound(), "These app controls can't be opened."],
  [
    'what nobody should run',
    { ...letters, configuration: { macros: 'all' } },
    "These app controls can't be opened.",
  ],
  ['a cloud that is out of reach', ApiResult.NoResponse(), "These app controls couldn't be loaded."],
])('%s shows no controls, but why; the next try asks again', async (_what, answer, words) => {
  cloud.answer(profileEndpoints.openSharedProfile, answer as never)
  await open('/profileshare/copy/second')
  expect((await screen.findByRole('alert')).textContent).toContain(words)
  expect(screen.queryByRole('button', { name: 'Customize App Controls' })).toBeNull()
  cleanup()
  cloud.answer(profileEndpoints.openSharedProfile, letters)
  await open('/profileshare/copy/second')
  await screen.findByText('12 Harbour Lane')
})

test('the same profile is not fetched again, unless the editor has held another one since', async () => {
  const count = () => cloud.callsOf(profileEndpoints.openSharedProfile).length
  for (const calls of [1, 1]) {
    await open('/profileshare/copy/third')
    await screen.findByText('12 Harbour Lane')
    expect(count()).toBe(calls)
    cleanup()
  }
  useEditProfileStore.getState().updateProfileState(sampleProfile('Games'))
  await open('/profileshare/copy/third')
  await screen.findByText('12 Harbour Lane')
  expect(count()).toBe(2)
})

test('a link is made as it was asked for, and copied; the others are listed and removed', async () => {
  await open('/profiles/edit/mail/advanced/share')
  await screen.findByText('Created Thursday March 05, 2026')
  expect(screen.getAllByRole('button', { name: 'Remove' })).toHaveLength(1)
  fireEvent.click(screen.getByRole('radio', { name: 'Only allow one use' }))
  await press('Create a Share Link')
  expect(cloud.callsOf(profileEndpoints.shareProfile)).toMatchObject([
    { content: { isSingleUse: true, isPublic: true }, params: { profileId: 'mail' } },
  ])
  const link = (await screen.findByLabelText<HTMLInputElement>('Share Link')).value
  expect(link).toMatch(/\/profileshare\/copy\/new%20code$/)
  await waitFor(() => expect(copyText).toHaveBeenCalledWith(link))

  cloud.answer(profileEndpoints.getProfileShares, [])
  await press('Remove')
  await screen.findByText('No shares have been created for these app controls.')
})

test('nobody reads that there are no shares right after they made the first one', async () => {
  cloud.answer(profileEndpoints.getProfileShares, [])
  await open('/profiles/edit/mail/advanced/share')
  await screen.findByText(/^No shares have been created/)
  await press('Create a Share Link')
  await screen.findByLabelText('Share Link')
  expect(screen.queryByText(/^No shares have been created/)).toBeNull()
})
