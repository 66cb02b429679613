// @vitest-environment happy-dom

import { cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { useAlertsStore } from '#renderer/alerts'
import { useCurrentDeviceStore, useDeviceStore } from '#renderer/controls/devices'
import { useProfilesStore } from '#renderer/controls/profiles'
import { FakeBridge, FakeCloud, sampleDevice, sampleProfile } from '#renderer/testing'
import { ApiResult, deviceEndpoints } from '#shared/cloud'
import type { UserDeviceProfile } from '#shared/devices'
import { pickAssociatedProfile, resolveAssociatedAppName } from './associated-profile.ts'
import { useProfileSwitching } from './index.ts'

it.each([
  ['code', ['visual studio code'], [], 'visual studio code'],
  ['code', ['code editor pro x'], [], 'code editor pro x'],
  ['winword', ['word'], [], 'word'],
  ['onenote', ['notes taker'], ['One Note Taker'], null],
  ['texteditor', ['text editor'], [], 'text editor'],
  ['mspaint', ['paint pro'], ['MS Paint'], null],
  ['edge', ['browser'], ['Edge Browser'], 'browser'],
  ['notepad', ['pad'], [], null],
])('"%s" among %j, installed %j, is %s', (name, associated, installed, program) => {
  expect(resolveAssociatedAppName(name, associated, installed)).toBe(program)
})

it('an own profile for this system goes before a public one, also by another name of the program', () => {
  const entry = (id: string, more: object = {}) => ({ id, name: id, ...more })
  const programs = new Map([
    ['word', [entry('mac', { platform: 'MacOS' }), entry('public', { isPublic: true })]],
    ['microsoft word', [entry('own', { platform: 'generic' }), entry('older')]],
  ])
  expect(pickAssociatedProfile('word', programs, 'Windows')?.id).toBe('own')
  expect(pickAssociatedProfile('word', programs, 'MacOS')?.id).toBe('mac')
  expect(pickAssociatedProfile('excel', programs, 'MacOS')).toBeUndefined()
})

const profileFor = (name: string, program: string, more: Partial<UserDeviceProfile> = {}) =>
  sampleProfile(name, { configuration: { macros: [], associatedPrograms: [program] }, ...more })
const writing = profileFor('Writing', 'Word')
const numbers = profileFor('Numbers', 'Excel')
const drawing = profileFor('Drawing', 'Paint', { isPublic: true })

let main: FakeBridge
let cloud: FakeCloud
const told = () => main.sent.splice(0).map(({ channel, args }) => [channel, args[0]])
const running = () => useDeviceStore.getState().getLocalDevice('computer')?.currentProfile?.name

beforeEach(() => {
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  useDeviceStore.getState().clearDevices()
  const computer = sampleDevice('computer', { currentProfile: writing, isAutoProfileSwitchingEnabled: true })
  useDeviceStore.setState({ devices: [computer], virtualDeviceId: 'computer' })
  useProfilesStore.getState().clearProfiles()
  useProfilesStore.getState().setDefaultProfiles([writing, numbers, drawing])
  cloud = new FakeCloud().answer(deviceEndpoints.updateDeviceProfile, ({ content }) => ({
    ...computer,
    currentProfile: [numbers, writing].find(({ id }) => id === content.customProfileId) ?? drawing,
  }))
  renderHook(() => useProfileSwitching())
})
afterEach(cleanup)

it('the profile follows the program in front, and asks for each once', async () => {
  main.emit('foreground-app', 'word')
  main.emit('foreground-app', 'excel')
  main.emit('foreground-app', 'chess')
  main.emit('foreground-app', 'excel')
  await vi.waitFor(() => expect(told()).toEqual([['controls-profile-followed', 'Numbers']]))
  expect(running()).toBe('Numbers')
  main.emit('foreground-app', 'paint')
  await vi.waitFor(() => expect(told()).toEqual([['controls-profile-followed', 'Drawing']]))
  expect(cloud.callsOf(deviceEndpoints.updateDeviceProfile).map(({ content }) => content)).toEqual([
    { customProfileId: 'numbers' },
    { defaultProfileId: 'drawing' },
  ])
})

it('the profile follows once the cloud can be reached again', async () => {
  const { updateDeviceProfile } = deviceEndpoints
  cloud.answer(updateDeviceProfile, ApiResult.NoResponse())
  main.emit('foreground-app', 'excel')
  await vi.waitFor(() => expect(cloud.callsOf(updateDeviceProfile)).toHaveLength(1))
  cloud.answer(updateDeviceProfile, sampleDevice('computer', { currentProfile: numbers }))
  main.emit('foreground-app', 'chess')
  main.emit('foreground-app', 'excel')
  await vi.waitFor(() => expect(running()).toBe('Numbers'))
})

it('a profile that is asked for by name stays until the person is in a program of its own', async () => {
  main.emit('norvanta-change-profile', 'number')
  await vi.waitFor(() => expect(told()).toEqual([['controls-profile-changed', 'Numbers']]))
  expect(useAlertsStore.getState().success).toContain('turned off')
  main.emit('foreground-app', 'word')
  main.emit('norvanta-change-profile', 'zzz')
  await vi.waitFor(() => expect(useAlertsStore.getState().error).toContain("'zzz'"))
  cloud.answer(deviceEndpoints.updateDeviceProfile, ApiResult.NoResponse())
  main.emit('norvanta-change-profile', 'writing')
  await vi.waitFor(() => expect(useAlertsStore.getState().error).toContain("'writing'"))
  expect(running()).toBe('Numbers')
  const unknown = (name: string) => ['controls-profile-unknown', name]
  expect(told()).toEqual([unknown('zzz'), unknown('writing')])

  main.emit('foreground-app', 'excel')
  main.emit('foreground-app', 'paint')
  await vi.waitFor(() => expect(cloud.callsOf(deviceEndpoints.updateDeviceProfile)).toHaveLength(3))
})

it('what is chosen in the panel stays too, and a refusal is told there', async () => {
  main.emit('controls-choose-profile', { deviceId: 'computer', profile: drawing })
  await vi.waitFor(() => expect(running()).toBe('Drawing'))
  await vi.waitFor(() => expect(useDeviceStore.getState().isAutoProfileSwitchingDisabled()).toBe(true))
  cloud.answer(deviceEndpoints.updateDeviceProfile, ApiResult.NotFound())
  main.emit('controls-choose-profile', { deviceId: 'computer', profile: numbers })
  await vi.waitFor(() => expect(told()).toEqual([['controls-profile-unknown', 'Numbers']]))
  expect(running()).toBe('Drawing')
})

it('the profile that ran is remembered while one of our own windows is in front', async () => {
  useCurrentDeviceStore.setState({ currentProfile: writing })
  main.emit('foreground-app', 'norvanta')
  await vi.waitFor(() => expect(useCurrentDeviceStore.getState().previousProfileId).toBe('writing'))
  main.emit('foreground-app', 'word')
  await vi.waitFor(() => expect(useCurrentDeviceStore.getState().previousProfileId).toBeNull())
})
