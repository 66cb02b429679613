// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest'
import { FakeBridge } from '#renderer/testing'
import type { LastSession } from '#shared/ipc'
import { restoreTokens, storedRefreshToken } from './index.ts'
import { writeTokens } from './token-storage.ts'

beforeEach(() => localStorage.clear())

const kept = (refreshToken: string, year: number): LastSession => ({
  refreshToken,
  expiration: `${year}-01-01`,
})

test.each<
  [what: string, stored: number | null, last: LastSession, token: string | null, rest: string | null]
>([
  ['lost its storage', null, kept('kept', 2030), 'kept', 'here'],
  ['was killed right after a sign-out', 2030, 'ended', null, null],
  ['was killed right after another person had signed in', 2030, kept('theirs', 2031), 'theirs', null],
  ['ended as usual', 2030, kept('stored', 2030), 'stored', 'here'],
  ['was of an older version', 2030, null, 'stored', 'here'],
  ['was signed out', null, 'ended', null, 'here'],
])('after a run that %s', async (_what, year, last, token, rest) => {
  Object.assign(window, { norvanta: new FakeBridge({ 'session-kept-tokens': () => last }) })
  const tokens = { access_token: '', access_token_expiration: `${year}-01-01`, refresh_token: '' }
  if (year) writeTokens(tokens as Parameters<typeof writeTokens>[0], 'stored')
  localStorage.setItem('rest', 'here')
  await restoreTokens()
  expect([storedRefreshToken(), localStorage.getItem('rest')]).toEqual([token, rest])
})
