// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { readLocalAppSettings, saveLocalAppSettings } from '#renderer/settings'
import { FakeBridge } from '#renderer/testing'
import { i18n } from '#shared/localization'
import { MicrophoneInputSelect } from './index.ts'

setI18n(i18n)
const desk = { deviceId: 'desk', label: 'Desk', kind: 'audioinput' }
const headset = { deviceId: 'headset', label: 'Headset', kind: 'audioinput' }
let connected: object[]
let devices: EventTarget

beforeEach(() => {
  Object.assign(window, { norvanta: new FakeBridge() })
  localStorage.clear()
  connected = [headset, { deviceId: 'loudspeaker', label: 'Loudspeaker', kind: 'audiooutput' }]
  devices = Object.assign(new EventTarget(), { enumerateDevices: async () => connected })
  Object.defineProperty(navigator, 'mediaDevices', { value: devices, configurable: true })
})
afterEach(() => {
  cleanup()
  Reflect.deleteProperty(navigator, 'mediaDevices')
})

const definition = { id: 'microphone', labelKey: 'common:microphone.title' }
const show = (value: string | null) =>
  act(async () =>
    render(
      <ThemeContextLoader>
        <MicrophoneInputSelect value={value} definition={definition} />
      </ThemeContextLoader>,
    ),
  )
const field = () => screen.getByRole('button', { name: /Microphone/ })

test('a microphone that was chosen stays the choice while it is away', async () => {
  saveLocalAppSettings({ preferredAudioInputDeviceId: 'desk', preferredAudioInputDeviceLabel: 'Desk' })
  await show('desk')
  expect(field().textContent).toBe('Desk (not connected)')
  connected = [headset, desk]
  await act(async () => devices.dispatchEvent(new Event('devicechange')))
  expect(field().textContent).toBe('Desk')

  const choose = async (name: string) => {
    await act(async () => fireEvent.click(field()))
    const names = screen.getAllByRole('option').map(({ textContent }) => textContent)
    await act(async () => fireEvent.click(screen.getByRole('option', { name })))
    const { preferredAudioInputDeviceId: id, preferredAudioInputDeviceLabel: label } = readLocalAppSettings()
    return [names, id, label]
  }
  const names = ['System default', 'Headset', 'Desk']
  expect(await choose('Headset')).toEqual([names, 'headset', 'Headset'])
  expect(field().textContent, 'It is seen before it is stored').toBe('Headset')
  expect(await choose('System default')).toEqual([names, null, null])
})
