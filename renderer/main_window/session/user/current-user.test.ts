// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, test, vi } from 'vitest'
import { FakeBridge, FakeCloud, sampleUser, serveSampleAccount } from '#renderer/testing'
import { ApiResult, accountEndpoints } from '#shared/cloud'
import { subscribe } from '#shared/events'
import { i18n, type LocalePreferences } from '#shared/localization'
import { followUserChanges, selectInterests, selectIsNewcomer, useCurrentUserStore } from './index.ts'

const user = useCurrentUserStore.getState()
const state = () => useCurrentUserStore.getState()
const preferences = (defaultLocale: string, defaultVoiceLocale: string) =>
  ({ defaultLocale, defaultVoiceLocale }) as LocalePreferences

let main: FakeBridge
let cloud: FakeCloud
beforeEach(async () => {
  main = new FakeBridge()
  Object.assign(window, { norvanta: main })
  cloud = serveSampleAccount(new FakeCloud())
  user.clearCurrentUser()
  localStorage.clear()
  await i18n.changeLanguage('en')
})

test('features are on for everybody, by the user’s choice, or not at all', async () => {
  expect(user.isFeatureFlagEnabled('enableClickByName')).toBe(true)
  expect(user.isFeatureFlagEnabled('enableWorkflowRecording')).toBe(false)
  const featureFlags = ['enableWorkflowRecording', 'enableMetrics', 'enableAiCommands', 'unknown']
  cloud.answer(accountEndpoints.getCurrentUser, {
    ...sampleUser,
    userPreferences: { ...sampleUser.userPreferences, featureFlags },
  })
  await user.loadCurrentUser()
  expect(user.isFeatureFlagEnabled('enableWorkflowRecording')).toBe(true)
  expect(user.isFeatureFlagEnabled('enableAiCommands')).toBe(false)
  const flags = user.getUserFeatureFlags()
  expect(flags).toContain('enableClickByName')
  expect(flags.filter((flag) => featureFlags.includes(flag))).toEqual([
    'enableMetrics',
    'enableWorkflowRecording',
  ])
})

test('the nearest languages apply, and are told only when they change', async () => {
  const told = vi.fn()
  const end = subscribe('userLocalePreferencesUpdated', told)
  await user.updateUserLocales(preferences('fr-CA', 'pt'))
  await user.updateUserLocales(preferences('fr', 'en-us'))
  expect(told.mock.calls).toEqual([[{ localePreferences: preferences('fr', 'en-us') }]])
  expect(i18n.language).toBe('fr')
  expect(localStorage.getItem('displayLocale')).toBe('fr')

  cloud.answer(accountEndpoints.getVoiceModelReference, { fileUrl: 'http://cloud.test/newer' })
  await user.updateUserLocales(preferences('fr', 'en-us'))
  expect(state()).toMatchObject({
    voiceModelUrl: 'http://cloud.test/newer',
    userLocalePreferences: { voiceModelUrl: 'http://cloud.test/voice.tar.gz' },
  })
  expect(told).toHaveBeenCalledOnce()
  end()
})

test('a voice language without a model of its own is told to the user', async () => {
  await user.updateUserLocales(preferences('en', 'en-us'))
  expect(state().showUserFallbackDialog).toBe(false)
  cloud.answer(accountEndpoints.getVoiceModelReference, ApiResult.NotFound())
  await user.updateUserLocales(preferences('en', 'de'))
  expect(state().showUserFallbackDialog).toBe(true)
  useCurrentUserStore.setState({ showUserFallbackDialog: false })
  await user.updateUserLocales(preferences('en', 'de'))
  expect(state().showUserFallbackDialog, 'It was read').toBe(false)
})

test('the last copy of the account serves without a call, and a refused change leaves it alone', async () => {
  await user.loadCurrentUser()
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
  cloud.silence()
  const calls = cloud.callsOf(accountEndpoints.getVoiceModelReference).length
  expect((await user.initializeFromStorage(false)).resultType).toBe('Ok')
  expect(state()).toMatchObject({ currentUser: sampleUser, restrictions: { isRemoteControlDisabled: false } })
  expect(cloud.callsOf(accountEndpoints.getVoiceModelReference)).toHaveLength(calls)

  const { resultType } = await user.updateUserPreferences({
    featureFlags: ['enableWorkflowRecording'],
    isWarningConflictIndicatorsOptOut: true,
  })
  expect(resultType).toBe('NoResponse')
  expect(state()).toMatchObject({
    currentUser: sampleUser,
    isLoading: false,
    errors: ['The server did not respond.'],
  })
})

test('a switch takes back none that was switched elsewhere', async () => {
  const accountWith = (featureFlags: string[], isWarningConflictIndicatorsOptOut = false) => ({
    ...sampleUser,
    userPreferences: { featureFlags, isWarningConflictIndicatorsOptOut },
  })
  useCurrentUserStore.setState({ currentUser: accountWith(['kept', 'mine', 'gone']) })
  cloud.answer(accountEndpoints.getCurrentUser, accountWith(['kept', 'mine', 'theirs'], true))
  const featureFlags = ['kept', 'gone', 'new']
  await user.updateUserPreferences({ featureFlags, isWarningConflictIndicatorsOptOut: false })
  expect(cloud.callsOf(accountEndpoints.updateUserPreferences)[0]?.content).toEqual({
    featureFlags: ['kept', 'theirs', 'new'],
    isWarningConflictIndicatorsOptOut: true,
  })
})

test('the hub’s news of the account arrive', async () => {
  cloud.answer(accountEndpoints.getCurrentUser, { ...sampleUser, isEmailVerified: false })
  await user.loadCurrentUser()
  const end = followUserChanges()
  main.emit('hub-email-verified')
  main.emit('hub-connection-changed', true)
  expect(state()).toMatchObject({ isEmailVerified: true, signalRConnected: true })
  main.emit('hub-locales-updated', preferences('de', 'de'))
  await vi.waitFor(() => expect(state().userLocalePreferences?.defaultLocale).toBe('de'))
  end()
})

test('the next start speaks the language that was saved last, also without the cloud', async () => {
  await user.loadCurrentUser()
  cloud.answer(accountEndpoints.saveUserLocales, preferences('it', 'it'))
  await user.saveUserLocales(preferences('it', 'it'))
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
  cloud.silence()
  await user.initializeFromStorage(false)
  expect(state().userLocalePreferences).toMatchObject(preferences('it', 'it'))
})

describe('the languages of somebody with two computers', () => {
  it('are those that were chosen last, in whatever order the models are found', async () => {
    const answers: (() => void)[] = []
    cloud.answer(accountEndpoints.getVoiceModelReference, async () => {
      await new Promise<void>((resolve) => answers.push(resolve))
      return { fileUrl: 'http://cloud.test/voice.tar.gz' }
    })
    const changes = [
      user.setUserLocales(preferences('de', 'de')),
      user.setUserLocales(preferences('fr', 'fr')),
    ]
    await vi.waitFor(() => expect(answers).toHaveLength(2))
    for (const answer of answers.reverse()) {
      answer()
      await new Promise((resolve) => setTimeout(resolve))
    }
    await Promise.all(changes)
    expect(state().userLocalePreferences).toMatchObject(preferences('fr', 'fr'))
  })

  it('aren’t taken back by an account that was asked for before', async () => {
    cloud.answer(accountEndpoints.getCurrentUser, async () => {
      await user.setUserLocales(preferences('de', 'de'))
      return { ...sampleUser, localePreferences: preferences('en', 'en-us') }
    })
    await user.loadCurrentUser()
    expect(state().userLocalePreferences).toMatchObject(preferences('de', 'de'))
    expect(state().currentUser?.localePreferences).toEqual(preferences('de', 'de'))
  })

  it('are each saved by themselves: the other one may have been chosen elsewhere', async () => {
    await user.updateUserLocales(preferences('en', 'en-us'))
    const saved = { ...sampleUser, localePreferences: preferences('en', 'de') }
    cloud
      .answer(accountEndpoints.getCurrentUser, saved)
      .answer(accountEndpoints.saveUserLocales, ({ content }) => content)
    await user.saveUserLocales(preferences('fr', 'en-us'))
    expect(state().userLocalePreferences).toMatchObject(preferences('fr', 'de'))
  })
})

test('a voice model that cannot be looked up leaves the one of before', async () => {
  await user.updateUserLocales(preferences('en', 'en-us'))
  const { voiceModelUrl } = state()
  cloud.answer(accountEndpoints.getVoiceModelReference, () => Promise.reject(new Error('Broken')))
  await user.updateUserLocales(preferences('en', 'de'))
  expect(state()).toMatchObject({
    voiceModelUrl,
    isLoading: false,
    errors: ['Error loading voice model. Error: Broken'],
  })
})

test('only a newcomer is introduced to Norvanta, and only once, also when the cloud didn’t hear of it', async () => {
  const isNewcomer = () => selectIsNewcomer(state())
  expect(isNewcomer(), 'nobody is known').toBe(false)
  await user.loadCurrentUser()
  expect(isNewcomer(), 'an account from before').toBe(false)

  const newcomer = { ...sampleUser, introduction: { isCompleted: false, interests: [] } }
  cloud.answer(accountEndpoints.getCurrentUser, newcomer)
  await user.loadCurrentUser()
  expect(isNewcomer()).toBe(true)
  cloud.answer(accountEndpoints.completeIntroduction, ApiResult.NoResponse())
  await user.completeIntroduction(['game_play'])
  expect(isNewcomer()).toBe(false)

  const saved = vi.fn(() => newcomer)
  cloud.answer(accountEndpoints.completeIntroduction, saved)
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
  await user.loadCurrentUser()
  expect([isNewcomer(), selectInterests(state())]).toEqual([false, ['game_play']])
  expect(saved).toHaveBeenCalledOnce()
})

test('a late answer about the introduction brings back nobody who has signed out', async () => {
  await user.loadCurrentUser()
  cloud.answer(accountEndpoints.completeIntroduction, sampleUser)
  const saving = user.completeIntroduction(['game_play'])
  user.clearCurrentUser()
  await saving
  expect([state().currentUser, await user.initializeFromStorage(false)]).toEqual([null, ApiResult.NotFound()])
})
