// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { useCurrentDeviceStore } from '#renderer/controls/devices'
import { keepSenses } from '#renderer/session'
import { FakeBridge, sampleDevice } from '#renderer/testing'
import { defaultLocalePreferences, type VoiceLocale } from '#shared/localization'
import { takeLandingDevice, withoutSpelled } from './index.ts'

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
})

const arrive = async (defaultVoiceLocale: VoiceLocale) => {
  const locales = { ...defaultLocalePreferences, defaultVoiceLocale }
  keepSenses(JSON.stringify({ isAutoListen: true, isAutoWatch: false, locales, voiceModelUrl: 'model' }))
  await takeLandingDevice()
  return useCurrentDeviceStore.getState().currentProfile?.configuration.macros ?? []
}

test.each<VoiceLocale>(['en-us', 'de', 'es', 'fr', 'it', 'ja', 'zh-hans'])(
  'in "%s" each key of a form has phrases of its own',
  async (locale) => {
    const macros = await arrive(locale)
    const phrases = macros.flatMap(({ commands }) => commands ?? []).map((phrase) => phrase.toLowerCase())
    expect(phrases.filter((phrase, at) => !phrase || phrases.indexOf(phrase) !== at)).toEqual([])
    const written = macros.flatMap(({ events }) =>
      events.map(({ keys, typedPhrase }) => typedPhrase ?? keys?.join('+')),
    )
    const password = ['shift+a', 'z', '0', '9', 'space', '@', '.', '!', 'tab', 'enter', 'backspace']
    expect(written).toEqual(expect.arrayContaining(password))
  },
)

test('nobody reads in the panel what somebody spells to sign in', async () => {
  await arrive('en-us')
  const said = ['alpha', 'capital bravo', 'seven', 'correct horse', 'next field', 'tap sign in', '']
  expect(said.map(withoutSpelled)).toEqual(['•', '•', '•', '•', 'next field', 'tap sign in', ''])
  useCurrentDeviceStore.getState().updateDeviceState(sampleDevice('computer'), null)
  expect(withoutSpelled('alpha')).toBe('alpha')
})
