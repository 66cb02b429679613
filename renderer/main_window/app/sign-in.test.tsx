// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { noteSignInOpened, signInState, useAuthStore } from '#renderer/session'
import {
  FakeBridge,
  FakeCloud,
  loadPages,
  sampleDevice,
  sampleUser,
  serveSampleAccount,
} from '#renderer/testing'
import {
  AccountClient,
  ApiResult,
  accountEndpoints,
  deviceEndpoints,
  type TokenResponse,
  type UserAccount,
} from '#shared/cloud'
import { App } from './app.tsx'
import { desktopRoutes } from './desktop-router.tsx'
import { startTranslations } from './start/translations.ts'

await loadPages(desktopRoutes)

const REFRESH_TOKEN = 'TAVICOR_REFRESH_TOKEN'
const tokens: TokenResponse = {
  access_token: 'access',
  refresh_token: 'refresh',
  access_token_expiration: '2030-01-02T03:04:05Z',
  refresh_token_expiration: '2031-01-02T03:04:05Z',
}
const getToken = vi.spyOn(AccountClient.prototype, 'getToken')
const refreshToken = vi.spyOn(AccountClient.prototype, 'refreshToken')

const cloud = new FakeCloud()

// The test's window never says that it is idle.
Object.assign(window, { requestIdleCallback: () => 0, cancelIdleCallback() {} })
let main: FakeBridge
const start = async (route: string, answers: ConstructorParameters<typeof FakeBridge>[0] = {}) => {
  main = new FakeBridge({
    'shell-get-theme': () => 'light',
    'shell-take-sign-in-failure': () => null,
    ...answers,
  })
  Object.assign(window, { norvanta: main })
  window.history.replaceState(null, '', `/#${route}`)
  await startTranslations()
  render(<App />)
}

const landing = () => screen.findByRole('link', { name: 'Create Account' })
const home = () => screen.findByRole('heading', { name: /Workspace/ })
const failure = 'There was an error signing you in. Please sign in again.'

beforeEach(() => {
  vi.resetAllMocks()
  serveSampleAccount(cloud)
  getToken.mockResolvedValue(ApiResult.NoResponse())
  refreshToken.mockResolvedValue(ApiResult.NoResponse())
  vi.spyOn(console, 'info').mockReturnValue()
  // The test's document knows no view transitions, and the router says so each time.
  vi.spyOn(console, 'warn').mockReturnValue()
  localStorage.clear()
  sessionStorage.clear()
  useAuthStore.setState(useAuthStore.getInitialState())
  // A window that has just shown its page is no longer on the way to the sign-in.
  fireEvent(window, new Event('pageshow'))
})
afterEach(cleanup)
// The links are followed by the application's window, not by this one.
const followNoLink = (event: Event) => event.preventDefault()
document.addEventListener('click', followNoLink)
afterAll(() => document.removeEventListener('click', followNoLink))

describe('the signed-in pages', () => {
  test('send somebody unknown to the landing', async () => {
    await start('/')
    await landing()
    expect(window.location.hash).toBe('#/login')
    expect(refreshToken).not.toHaveBeenCalled()
  })

  test('take up a stored session, also without the cloud', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
    localStorage.setItem('VIRTUAL_DEVICE', JSON.stringify(sampleDevice('computer')))
    localStorage.setItem('USER', JSON.stringify(sampleUser))
    refreshToken.mockResolvedValue(ApiResult.NoResponse())
    await start('/')
    await home()
  })

  test('say so when the stored session has ended, and when it ends later', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
    refreshToken.mockResolvedValueOnce(ApiResult.Ok(tokens)).mockResolvedValue(ApiResult.Unauthorized())
    await start('/')
    await home()
    const reload = vi.spyOn(window.location, 'reload').mockReturnValue()
    await useAuthStore.getState().getNewToken()
    await waitFor(() => expect(reload).toHaveBeenCalled())
    cleanup()
    render(<App />)
    await landing()
    expect((await screen.findByRole('alert')).textContent).toBe(failure)
    expect(localStorage).toHaveLength(0)
  })

  test('renew the session every 25 minutes and whenever the window comes back online', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
    refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
    const timers = vi.spyOn(globalThis, 'setInterval')
    const onLine = vi.spyOn(navigator, 'onLine', 'get')
    await start('/')
    await home()
    const everyTwentyFiveMinutes = await waitFor(() => {
      const [renew] = timers.mock.calls.find(([, delay]) => delay === 1_500_000) ?? []
      expect(renew).toBeTypeOf('function')
      return renew as () => void
    })
    everyTwentyFiveMinutes()
    await waitFor(() => expect(refreshToken).toHaveBeenCalledTimes(2))
    await waitFor(() => expect(useAuthStore.getState().isRefreshing).toBe(false))

    for (const [isOnline, name] of [
      [false, 'offline'],
      [true, 'online'],
    ] as const) {
      onLine.mockReturnValue(isOnline)
      fireEvent(window, new Event(name))
    }
    await waitFor(() => expect(refreshToken).toHaveBeenCalledTimes(3))
    onLine.mockRestore()
  })

  test('do not wait for ever for a token that cannot be opened', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'damaged')
    const broken = () => {
      throw new Error('unreadable')
    }
    await start('/', { 'session-open-refresh-token': broken })
    await landing()
    expect(localStorage).toHaveLength(0)
  })

  test('hand a sign-in code on as it is', async () => {
    noteSignInOpened()
    getToken.mockResolvedValue(ApiResult.Ok(tokens))
    await start(`/?code=${encodeURIComponent('a&b=c+d')}&state=${signInState}`)
    await home()
    expect(getToken).toHaveBeenCalledExactlyOnceWith(expect.any(String), 'a&b=c+d', expect.any(String))
  })
})

describe('a sign-in that comes back', () => {
  test.each([
    ['with a code that the cloud refuses', `/authcallback?code=abc&state=${signInState}`, true, 1],
    ['that nobody here asked for', `/authcallback?code=abc&state=${signInState}`, false, 0],
    ['that answers somebody else', '/authcallback?code=abc&state=other', true, 0],
  ])('%s ends on the landing, which says so', async (_, route, wasOpened, calls) => {
    if (wasOpened) noteSignInOpened()
    getToken.mockResolvedValue(ApiResult.Invalid('used before'))
    await start(route)
    await landing()
    expect((await screen.findByRole('alert')).textContent).toBe(failure)
    expect(getToken).toHaveBeenCalledTimes(calls)
  })

  test('without a code is no sign-in', async () => {
    await start('/authcallback')
    await landing()
    expect(screen.queryByRole('alert')).toBeNull()
  })

  test.each(['/authcallback?code=from-elsewhere', '/a-page-of-another-version'])(
    'while somebody is signed in, %s leads to their workspace and disturbs nothing',
    async (route) => {
      localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
      refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
      await start('/settings/notifications')
      await screen.findByRole('button', { name: 'User Menu' })
      const loads = cloud.callsOf(deviceEndpoints.getDevices).length
      main.emit('shell-navigate', route)
      await home()
      expect(window.location.hash).toBe('#/')
      expect(getToken).not.toHaveBeenCalled()
      expect(cloud.callsOf(deviceEndpoints.getDevices)).toHaveLength(loads)
    },
  )
})

describe('the landing', () => {
  test('links to the cloud, in the language of the system, and leaves no storage behind', async () => {
    localStorage.setItem('displayLocale', 'fr')
    await start('/login')
    const signUp = await landing()
    expect(signUp.getAttribute('href')).toBe(
      `http://cloud.test/signup/v2?client_id=${main.page.config.clientId}&redirect_uri=norvanta://authcallback&culture=en&state=${signInState}`,
    )
    await waitFor(() => expect(localStorage).toHaveLength(0))
  })

  test('explains once why the sign-in page could not be reached', async () => {
    const takeFailure = vi.fn().mockReturnValueOnce({ host: 'id.example', reason: 'network' })
    await start('/login', { 'shell-take-sign-in-failure': takeFailure })
    expect((await screen.findByRole('alert')).textContent).toContain(
      'Your network may be blocking id.example.',
    )
  })

  test('keeps its buttons when the sign-up is opened, and none when the window leaves to sign in', async () => {
    await start('/login')
    fireEvent.click(await landing())
    fireEvent.click(screen.getByRole('link', { name: 'Sign In' }), { ctrlKey: true })
    await screen.findByText('Redirecting to sign in...')
    expect(screen.queryByRole('link', { name: 'Create Account' })).toBeNull()
    fireEvent(window, new Event('pageshow'))
    await landing()
  })

  test('lets no route call the window back while it leaves, nor blocks them for ever', async () => {
    await start('/login')
    fireEvent.click(await landing())
    main.emit('shell-navigate', '/elsewhere')
    expect(window.location.hash).toBe('#/login')
    const now = performance.now()
    const clock = vi.spyOn(performance, 'now').mockReturnValue(now + 30_000)
    main.emit('shell-navigate', `/authcallback?code=abc&state=${signInState}`)
    clock.mockRestore()
    await waitFor(() => expect(getToken).toHaveBeenCalledOnce())
  })

  test('does not end a session when a link from outside leads here', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
    refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
    await start('/login')
    await home()
    expect(localStorage.getItem(REFRESH_TOKEN)).toBe('sealed:refresh')
  })

  test.each(['pt-BR', 'zh-HK'])('asks for the language when the system speaks %s', async (language) => {
    vi.spyOn(navigator, 'language', 'get').mockReturnValue(language)
    await start('/login')
    await screen.findByRole('dialog', { name: 'Language Settings' })
    screen.getByText('Please select a preferred language before continuing.')
    fireEvent.click(screen.getByRole('button', { name: 'Cancel' }))
    await landing()
  })
})

describe('a member of an organization without a verified address', () => {
  const member: UserAccount = { ...sampleUser, hasNoOrgMemberships: false, isEmailVerified: false }

  test('stays on the page about it until the address is verified', async () => {
    localStorage.setItem(REFRESH_TOKEN, 'sealed:old')
    refreshToken.mockResolvedValue(ApiResult.Ok(tokens))
    cloud.answer(accountEndpoints.getCurrentUser, member)
    await start('/')
    await screen.findByRole('heading', { name: 'Verify your email address' })
    // On a busy machine the page is there a moment before it keeps people on it. Who has left comes back by then.
    const goOn = await vi.waitFor(
      () => {
        main.emit('shell-navigate', '/')
        return screen.getByRole('button', { name: 'Continue' })
      },
      { interval: 500, timeout: 30_000 },
    )
    fireEvent.click(goOn)
    expect(window.location.hash).toBe('#/email-not-verified')
    main.emit('hub-email-verified')
    await home()
    expect(window.location.hash).toBe('#/')
  })
})
