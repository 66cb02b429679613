// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import { AccountClient, ApiResult, type TokenResponse } from '#shared/cloud'
import { PREFERRED_CAMERA } from '#shared/session'
import { useAuthStore } from './auth-store.ts'
import { noteSignInOpened, signInState } from './sign-in-request.ts'
import { useCurrentUserStore } from './user/index.ts'
import { chosenLanguages } from './visitor-languages.ts'

const REFRESH_TOKEN = 'TAVICOR_REFRESH_TOKEN'
const ACCESS_TOKEN = 'TAVICOR_ACCESS_TOKEN'
const tokens: TokenResponse = {
  access_token: 'access-2',
  refresh_token: 'refresh-2',
  access_token_expiration: '2030-01-02T03:04:05Z',
  refresh_token_expiration: '2031-01-02T03:04:05Z',
}

const getToken = vi.spyOn(AccountClient.prototype, 'getToken')
const refreshToken = vi.spyOn(AccountClient.prototype, 'refreshToken')
const auth = () => useAuthStore.getState()

beforeEach(() => {
  vi.resetAllMocks()
  vi.spyOn(console, 'info').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  localStorage.clear()
  sessionStorage.clear()
  Object.assign(window, { norvanta: new FakeBridge(), ADMIN_ENVIRONMENT: undefined })
  useAuthStore.setState(useAuthStore.getInitialState())
  useCurrentUserStore.setState(useCurrentUserStore.getInitialState())
  localStorage.setItem(REFRESH_TOKEN, 'sealed:refresh-1')
})

describe('a renewal', () => {
  test('is shared by everybody who asks while it runs, and keeps the new tokens sealed', async () => {
    refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
    const results = await Promise.all(Array.from({ length: 10 }, () => auth().getNewToken()))

    expect(refreshToken).toHaveBeenCalledExactlyOnceWith(
      expect.any(String),
      'only-for-the-cloud-on-this-computer',
      'refresh-1',
    )
    expect(new Set(results).size).toBe(1)
    expect(localStorage.getItem(REFRESH_TOKEN)).toBe('sealed:refresh-2')
    expect(sessionStorage.getItem(ACCESS_TOKEN)).toBe('access-2')
    expect(auth()).toMatchObject({
      isAuthenticated: true,
      isRefreshing: false,
      expirationDate: new Date(tokens.access_token_expiration),
    })

    await auth().getNewToken()
    expect(refreshToken).toHaveBeenCalledTimes(2)
  })

  const portalPage = ApiResult.Ok(
    '<html>Please accept our terms</html>',
  ) as unknown as ApiResult<TokenResponse>
  test.each([ApiResult.Offline(), ApiResult.NoResponse(), portalPage])(
    'without the cloud ($resultType) leaves the session in force on the desktop',
    async (unreachable) => {
      refreshToken.mockResolvedValue(unreachable)
      expect(await auth().getNewToken()).toEqual({ resultType: 'Ok', errors: [] })
      expect(auth().isAuthenticated).toBe(true)
      expect(localStorage.getItem(REFRESH_TOKEN)).toBe('sealed:refresh-1')
    },
  )

  test.each([
    ['refused', ApiResult.Unauthorized(), {}],
    ['without the cloud in the administration', ApiResult.Offline(), { ADMIN_ENVIRONMENT: 'true' }],
  ])('%s ends the session', async (_, result, marks) => {
    Object.assign(window, marks)
    auth().initializeFromStorage()
    refreshToken.mockResolvedValue(result)
    expect(await auth().getNewToken()).toBe(result)
    expect(auth()).toMatchObject({ isAuthenticated: false, refreshToken: null, errors: result.errors })
    expect(localStorage).toHaveLength(0)
  })

  test('without a stored token asks nobody and signs nobody out', async () => {
    localStorage.clear()
    localStorage.setItem('other', 'kept')
    expect(await auth().getNewToken()).toEqual(ApiResult.Invalid('No refresh token found'))
    expect(refreshToken).not.toHaveBeenCalled()
    expect(localStorage.getItem('other')).toBe('kept')
  })

  test('that fails before it reaches the cloud keeps the stored session', async () => {
    const broken = () => {
      throw new Error('The keychain is locked')
    }
    Object.assign(window, { norvanta: new FakeBridge({ 'session-open-refresh-token': broken }) })
    expect(await auth().getNewToken()).toEqual(ApiResult.Invalid('The keychain is locked'))
    expect(localStorage.getItem(REFRESH_TOKEN)).toBe('sealed:refresh-1')
  })

  test('gives access also where the computer’s clock is fast', async () => {
    vi.useFakeTimers({ now: new Date('2030-01-02T04:00:00Z') })
    refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
    await auth().getNewToken()
    expect(auth().expirationDate.getTime()).toBeGreaterThan(Date.now())
    vi.useRealTimers()
  })

  test('that ends after a sign-out does not bring the session back', async () => {
    refreshToken.mockImplementation(async () => {
      auth().logout()
      return ApiResult.Ok(tokens)
    })
    await auth().getNewToken()
    expect(auth().isAuthenticated).toBe(false)
    expect(localStorage).toHaveLength(0)
  })
})

describe('a sign-in code', () => {
  beforeEach(() => localStorage.clear())

  test('is exchanged once the sign-in page was opened here, and only once', async () => {
    vi.useFakeTimers({ toFake: ['Date'] })
    noteSignInOpened()
    // The clock was fast, and put right while the person was on that page.
    vi.setSystemTime(Date.now() - 600_000)
    getToken.mockResolvedValue(ApiResult.Ok(tokens))
    expect((await auth().loginFromCode('abc', signInState)).resultType).toBe('Ok')
    expect(getToken).toHaveBeenCalledExactlyOnceWith(expect.any(String), 'abc', 'norvanta://authcallback')
    expect(auth()).toMatchObject({
      isAuthenticated: true,
      isLoading: false,
      refreshToken: 'sealed:refresh-2',
    })

    expect((await auth().loginFromCode('from somebody else', signInState)).resultType).toBe('Invalid')
    vi.useRealTimers()
    expect(getToken).toHaveBeenCalledOnce()
  })

  test('that nobody here asked for never reaches the cloud', async () => {
    expect((await auth().loginFromCode('abc', signInState)).resultType).toBe('Invalid')
    expect((await auth().loginFromCode('abc', null)).resultType).toBe('Invalid')
    noteSignInOpened()
    for (const foreign of ['of somebody else', null])
      expect((await auth().loginFromCode('abc', foreign)).resultType).toBe('Invalid')
    vi.useFakeTimers({ now: Date.now() + 61 * 60_000 })
    expect((await auth().loginFromCode('abc', signInState)).resultType).toBe('Invalid')
    vi.useRealTimers()
    expect(getToken).not.toHaveBeenCalled()
    expect(auth()).toMatchObject({ isAuthenticated: false, isLoading: false })
  })

  test('that is refused can be tried again and signs nobody out', async () => {
    noteSignInOpened()
    localStorage.setItem('other', 'kept')
    getToken.mockResolvedValueOnce(ApiResult.NoResponse()).mockRejectedValueOnce(new Error('broken'))
    expect((await auth().loginFromCode('abc', signInState)).resultType).toBe('NoResponse')
    expect((await auth().loginFromCode('abc', signInState)).resultType).toBe('Unexpected')
    expect(auth().errors).toEqual([new Error('broken')])
    expect(localStorage.getItem('other')).toBe('kept')
  })
})

test('whoever has signed out reads the landing in the language that they had chosen', () => {
  const languages = { defaultLocale: 'de', defaultVoiceLocale: 'de' } as const
  useCurrentUserStore.setState({ userLocalePreferences: { ...languages, voiceModelUrl: '' } })
  auth().logout()
  expect(chosenLanguages()).toMatchObject(languages)
  expect(localStorage).toHaveLength(0)
})

test('whoever signs in by their face has the same camera for it as before', () => {
  const camera = { [PREFERRED_CAMERA]: '{"deviceId":"c","label":"On the screen"}' }
  for (const [key, choice] of Object.entries(camera)) localStorage.setItem(key, choice)
  auth().logout()
  expect({ ...localStorage }).toEqual(camera)
})

test('a sign-out tells everybody who asked, once, and leaves nothing in storage', () => {
  const calls: string[] = []
  const removed = () => calls.push('removed')
  auth().addSignoutListener(removed)
  auth().addSignoutListener(() => {
    throw new Error('a broken feature')
  })
  auth().addSignoutListener(() => calls.push('last'))
  auth().removeSignoutListener(removed)
  auth().initializeFromStorage()
  sessionStorage.setItem(ACCESS_TOKEN, 'access')

  auth().logout()
  auth().logout()
  expect(calls).toEqual(['last'])
  expect(localStorage.length + sessionStorage.length).toBe(0)
  expect(auth()).toMatchObject({ isAuthenticated: false, isInitialized: true, isLoading: false })
})
