// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { FakeBridge } from '#renderer/testing'
import { i18n } from '#shared/localization'
import { CommandFeedPage } from './command-feed-page.tsx'

setI18n(i18n)

let main: FakeBridge
const tell = (channel: string, payload: unknown) => act(() => main.emit(channel, payload))
const wait = (time: number) => act(() => vi.advanceTimersByTime(time))
const shown = () => screen.queryAllByRole('listitem').map(({ textContent }) => textContent)

beforeEach(() => {
  vi.useFakeTimers()
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  render(<CommandFeedPage />, { wrapper: ThemeContextLoader })
})
afterEach(async () => {
  cleanup()
  vi.useRealTimers()
  await i18n.changeLanguage('en')
})

test('each entry goes 3 s after it came, also when the same is done twice', () => {
  tell('command-event', { command: 'say hello', output: 'Greeting' })
  wait(500)
  tell('command-event', { command: 'say hello', output: 'Greeting' })
  wait(500)
  tell('control-event', { command: 'lights', output: 'Lights' })
  const greeting = "Say 'say hello'Greeting"
  expect(shown()).toEqual([greeting, greeting, 'Lights'])
  wait(2000)
  expect(shown()).toEqual([greeting, 'Lights'])
  wait(500)
  expect(shown()).toEqual(['Lights'])
  wait(500)
  expect(shown()).toEqual([])
})

test.each([
  [
    'control-result',
    { state: 'success', commandId: 'norvanta-open-app', additionalText: 'Mail' },
    'Open app: Mail',
  ],
  [
    'control-result',
    { state: 'error', commandId: 'norvanta-open-app', additionalText: 'Mial' },
    'Unable to find app: Mial',
  ],
  ['controls-profile-followed', 'Writing', 'Switching App Controls: Writing'],
  ['controls-profile-changed', '', 'Change app controls: -'],
])('%s %j reads "%s"', (channel, payload, text) => {
  tell(channel, payload)
  expect(shown()).toEqual([text])
})

test.each([
  ['another device', () => tell('hub-locales-updated', { defaultLocale: 'de', defaultVoiceLocale: 'de-de' })],
  [
    'this computer',
    () => window.dispatchEvent(new StorageEvent('storage', { key: 'displayLocale', newValue: 'de' })),
  ],
])('the feed changes its language with the account, chosen on %s', async (_place, choose) => {
  choose()
  await vi.waitFor(() => expect(i18n.language).toBe('de'))
  tell('controls-profile-followed', 'Schreiben')
  expect(shown()).toEqual(['App-Steuerungen werden gewechselt: Schreiben'])
})
