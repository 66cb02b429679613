// @vitest-environment happy-dom

import { act, cleanup, fireEvent, screen, waitFor, within } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useGlobalCustomControlsStore } from '#renderer/controls/custom-controls'
import { show } from '#renderer/design-system/testing'
import { useAuthStore, useCurrentUserStore } from '#renderer/session'
import { FakeBridge, FakeCloud, sampleUser } from '#renderer/testing'
import { accountEndpoints } from '#shared/cloud'
import { i18n } from '#shared/localization'
import { LocalizationEditDialog } from './localization-edit-dialog.tsx'
import { VoiceModelFallbackDialog } from './voice-model-fallback-dialog.tsx'

let cloud: FakeCloud
const onClose = vi.fn()

const choose = async (field: string, language: string) => {
  fireEvent.click(screen.getByRole('button', { name: new RegExp(field) }))
  fireEvent.click(within(await screen.findByRole('listbox')).getByRole('option', { name: language }))
}
const chosen = (field: string) => screen.getByRole('button', { name: new RegExp(field) }).textContent
const save = () => act(async () => void fireEvent.click(screen.getByRole('button', { name: 'Save' })))

beforeEach(async () => {
  onClose.mockClear()
  Object.assign(window, { norvanta: new FakeBridge() })
  cloud = new FakeCloud()
    .answer(accountEndpoints.getCurrentUser, sampleUser)
    .answer(accountEndpoints.saveUserLocales, ({ content }) => content)
  await useCurrentUserStore
    .getState()
    .updateUserLocales({ defaultLocale: 'en', defaultVoiceLocale: 'en-us' }, false)
})
afterEach(async () => {
  cleanup()
  useAuthStore.setState({ isAuthenticated: false })
  await i18n.changeLanguage('en')
})

test('languages that are not saved are forgotten', async () => {
  const dialog = (open: boolean) => <LocalizationEditDialog open={open} onClose={onClose} />
  const { update } = show(dialog(true))
  await choose('Display Language', 'Français — French')
  await choose('Voice Control Language', 'Deutsch — German')
  expect(chosen('Display Language')).toContain('Français')
  update(dialog(false))
  update(dialog(true))
  expect([chosen('Display Language'), chosen('Voice Control Language')]).toEqual(['English', 'English (US)'])
})

test('a language is found by the letters that people have on their keyboard', async () => {
  show(<LocalizationEditDialog open onClose={onClose} />)
  fireEvent.click(screen.getByRole('button', { name: /Display Language/ }))
  await screen.findByRole('listbox')
  for (const key of 'jap') fireEvent.keyDown(document.activeElement ?? document.body, { key })
  expect(document.activeElement?.textContent).toBe('日本語 — Japanese')
})

test('what was chosen stays when the other language is changed on another computer', async () => {
  show(<LocalizationEditDialog open onClose={onClose} />)
  await choose('Display Language', 'Français — French')
  const elsewhere = { defaultLocale: 'en', defaultVoiceLocale: 'de' } as const
  await act(() => useCurrentUserStore.getState().updateUserLocales(elsewhere, false))
  expect(chosen('Display Language')).toContain('Français')
  expect(chosen('Voice Control Language')).toContain('Deutsch')
})

test('without an account the languages hold for this window', async () => {
  show(<LocalizationEditDialog open onClose={onClose} />)
  await choose('Display Language', 'Français — French')
  await save()
  await waitFor(() => expect(i18n.language).toBe('fr'))
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce())
  expect(useAlertsStore.getState().success).toBe(i18n.t('common:localization.save.success'))
  expect(cloud.callsOf(accountEndpoints.saveUserLocales)).toEqual([])
})

test('whoever speaks another language from now on is asked at once about phrases of their own', async () => {
  useAuthStore.setState({ isAuthenticated: true })
  const controls = useGlobalCustomControlsStore
  const hold = (...commands: string[]) => {
    const control = { id: 'tap', name: 'Tap', commands, defaultCommands: ['tap'] }
    const group = { deviceId: 'global', deviceTypeId: 'global', name: 'Norvanta', controls: [control] }
    controls.setState({ availableCustomControls: [group] })
  }
  controls.setState({ resetCustomControls: vi.fn(async () => {}) })
  show(<LocalizationEditDialog open onClose={onClose} />)
  hold('tap')
  await choose('Voice Control Language', 'Français — French')
  await save()
  expect(screen.queryByRole('dialog', { name: 'Reset Controls' })).toBeNull()
  hold('press')
  await choose('Voice Control Language', 'Deutsch — German')
  await save()
  const question = await screen.findByRole('dialog', { name: 'Reset Controls' })
  expect(question.textContent).toContain('to match Deutsch')
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Yes, reset controls' })))
  expect(controls.getState().resetCustomControls).toHaveBeenCalledWith(
    expect.objectContaining({ defaultVoiceLocale: 'de' }),
  )
  expect(screen.queryByRole('dialog', { name: 'Reset Controls' })).toBeNull()
  controls.setState(controls.getInitialState())
})

test('an account that takes no languages leaves the dialog open with them', async () => {
  useAuthStore.setState({ isAuthenticated: true })
  cloud.silence()
  show(<LocalizationEditDialog open onClose={onClose} />)
  await choose('Voice Control Language', '日本語 — Japanese')
  await save()
  expect(onClose).not.toHaveBeenCalled()
  expect(useAlertsStore.getState().error).toBe('Error saving user locale preferences')
  expect(chosen('Voice Control Language')).toContain('日本語')
})

test('who speaks a language without a model learns of it once signed in', () => {
  useCurrentUserStore.setState({
    showUserFallbackDialog: true,
    userLocalePreferences: { defaultLocale: 'en', defaultVoiceLocale: 'ja', voiceModelUrl: '' },
  })
  show(<VoiceModelFallbackDialog variant="dialog" onConfirm={onClose} />)
  expect(screen.queryByRole('dialog')).toBeNull()
  act(() => useAuthStore.setState({ isAuthenticated: true }))
  expect(screen.getByRole('dialog', { name: '日本語 — Japanese Voice Controls Unavailable' })).toBeTruthy()
  fireEvent.click(screen.getByRole('button', { name: 'Continue' }))
  expect(onClose).toHaveBeenCalledOnce()
})
