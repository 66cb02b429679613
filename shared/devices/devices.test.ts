import { expect, it } from 'vitest'
import { i18n } from '#shared/localization'
import {
  getCustomControlModels,
  getDeviceTypeApplication,
  getProfileInputKinds,
  hasHoldTime,
  isAutoWarmModelEnabled,
  isCommandInProfile,
  macroEventTypes,
  type UserDeviceProfile,
} from './index.ts'

const configuration = {
  macros: [{ commands: ['head_tilt_left', 'Jump'], events: [] }],
  commandKeyMappings: [{ key: 'enter', commands: ['Send it'] }],
}
const profile: UserDeviceProfile = { name: 'Games', configuration }

it('a profile tells which kinds of input it reacts to', () => {
  expect(getProfileInputKinds(configuration)).toEqual(['head', 'voice'])
  expect(getProfileInputKinds({ macros: [] })).toEqual([])
})

it.each([
  ['jump', true],
  ['SEND IT', true],
  ['Hotkey_anything', true],
  ['mouse_move(1,2)', true],
  ['send', false],
])('whether the profile knows "%s": %s', (command, isKnown) => {
  expect(isCommandInProfile(command, profile)).toBe(isKnown)
  expect(isCommandInProfile(command, null)).toBe(false)
})

it('every kind of step has its title', () => {
  expect(macroEventTypes.filter(({ displayName }) => !i18n.exists(displayName))).toEqual([])
})

it('a key press has a time as soon as one is set, a pause always', () => {
  expect(hasHoldTime({ eventType: 'KeyPress', holdTimeMilliseconds: 0 })).toBe(true)
  expect(hasHoldTime({ eventType: 'KeyPress' })).toBe(false)
  expect(hasHoldTime({ eventType: 'Pause' })).toBe(true)
  expect(hasHoldTime({ eventType: 'KeyRelease', holdTimeMilliseconds: 5 })).toBe(false)
})

it('controls listen to their own phrases until the user gives them others', () => {
  const control = { id: 'open', name: 'Open', commands: ['old'], defaultCommands: ['open'] }
  const bare = { id: 'bare', name: 'Bare', commands: ['old'] }
  const overrides = [
    { deviceTypeCustomControlId: 'open', commands: ['launch'] },
    { deviceTypeCustomControlId: 'bare', commands: [] },
    { deviceTypeCustomControlId: 'unknown', commands: ['x'] },
  ]
  expect(getCustomControlModels([control, bare], []).map(({ commands }) => commands)).toEqual([['open'], []])
  expect(getCustomControlModels([control, bare], overrides).map(({ commands }) => commands)).toEqual([
    ['launch'],
    [],
  ])
  expect(control.commands).toEqual(['old'])
})

it('a device that takes a gamepad is a game', () => {
  const device = (deviceType: { id: string; supportsPlayStationControllerOutput?: boolean } | null) => ({
    id: 'a',
    modifiedDate: '',
    device: { id: 'b', name: 'B', deviceType },
  })
  expect(getDeviceTypeApplication(device({ id: 'x', supportsPlayStationControllerOutput: true }))).toBe(
    'game',
  )
  expect(getDeviceTypeApplication(device({ id: '3ae3d1ed-97b7-4572-a57a-00d4724270a0' }))).toBe('device')
  expect(getDeviceTypeApplication(device(null))).toBe('application')
})

it('a device has its model ready unless the user turned that off', () => {
  const withSetting = (autoWarmModel?: boolean) =>
    isAutoWarmModelEnabled({ genAISettings: autoWarmModel === undefined ? null : { autoWarmModel } })
  expect([withSetting(), withSetting(true), withSetting(false)]).toEqual([true, true, false])
  expect(isAutoWarmModelEnabled(undefined)).toBe(false)
})
