// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { setI18n } from 'react-i18next'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ThemeContextLoader } from '#renderer/design-system'
import { RegisteredRoutes } from '#renderer/navigation'
import { useCurrentUserStore } from '#renderer/session'
import { FakeBridge, sampleUser } from '#renderer/testing'
import { useTourStore } from '#renderer/tour'
import { subscribe } from '#shared/events'
import type { HelpArticleSummary } from '#shared/help-articles'
import { i18n } from '#shared/localization'
import { HelpTargetList, joinListening, useKnowledgeSearch } from './index.ts'

setI18n(i18n)
let main: FakeBridge
let searched: string[]
let visited: string[]
let forget: () => void

const article = {
  id: 'voice & more',
  tours: ['microphone', 'dictation', 'gone'],
  actions: ['start-dictation', 'open-panel', 'open-settings', 'open-use-cases'],
} as unknown as HelpArticleSummary

const show = (isAnswer: boolean, shown = article) => {
  render(
    <ThemeContextLoader>
      <RegisteredRoutes value={[{ path: '/' }, { path: '/settings' }]}>
        <HelpTargetList article={shown} isAnswer={isAnswer} />
      </RegisteredRoutes>
    </ThemeContextLoader>,
  )
  return screen.getAllByRole('button').map(({ textContent }) => textContent)
}
const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
const launches = () => main.sent.flatMap(({ channel, args }) => (channel === 'panel-launch' ? args : []))

beforeEach(() => {
  searched = []
  visited = []
  main = new FakeBridge({
    'knowledge-search': ({ query }) => {
      searched.push(query)
      return []
    },
  })
  Object.assign(window, { norvanta: main })
  forget = subscribe('navigateTo', ({ path }) => visited.push(path))
})
afterEach(() => {
  cleanup()
  forget()
  useTourStore.setState(useTourStore.getInitialState())
})

test('an article offers all that is there, and an answer less', () => {
  const actions = ['Start dictation', 'Open the panel', 'Open Settings']
  expect(show(false)).toEqual(['Tour: Voice Controls', 'Tour: Dictation', ...actions])
  cleanup()
  expect(show(true)).toEqual(['Tour: Voice Controls', ...actions, 'Read the full article'])
})

test('each button does what it says', () => {
  show(true)
  press('Open Settings')
  press('Read the full article')
  expect(visited).toEqual(['/settings', '/support/help/voice%20%26%20more'])
  press('Start dictation')
  press('Open the panel')
  expect(launches()).toEqual([{ mode: 'control', startVoice: true, dictation: true }, { mode: 'auto' }])
  press('Tour: Voice Controls')
  expect(useTourStore.getState().tourKey).toBe('microphone')
})

test('the panel listens by itself', () => {
  const listen = vi.fn()
  const leave = joinListening(listen)
  show(true)
  press('Start dictation')
  leave()
  expect([listen.mock.calls, launches()]).toEqual([[[true]], []])
})

test('a recording tells what it takes in before somebody turns recordings on, and begins then', async () => {
  const updateUserPreferences = vi.fn(async () => ({ resultType: 'Ok', errors: [] }))
  useCurrentUserStore.setState({ currentUser: sampleUser, updateUserPreferences } as never)
  show(false, { ...article, actions: ['record-task'] })
  press('Record a workflow')
  screen.getByText('What gets recorded')
  expect(updateUserPreferences).not.toHaveBeenCalled()
  press('Turn on and start')
  await vi.waitFor(() => expect(launches()).toEqual([{ mode: 'automate', record: true, recordCoach: true }]))
  expect(updateUserPreferences).toHaveBeenCalledWith(
    expect.objectContaining({ featureFlags: expect.arrayContaining(['enableWorkflowRecording']) }),
    expect.anything(),
  )
})

test('only what stands at the end of typing is searched', async () => {
  vi.useFakeTimers()
  const { result, rerender } = renderHook(useKnowledgeSearch, { initialProps: '' })
  for (const text of ['  ', 'd', 'dictate', 'dictate ']) rerender(text)
  await act(() => vi.advanceTimersByTimeAsync(200))
  expect(searched).toEqual(['dictate'])
  expect(result.current).toEqual({ query: 'dictate', results: [] })
  rerender('')
  expect(result.current).toBeNull()
  vi.useRealTimers()
})
