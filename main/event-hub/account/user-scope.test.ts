import { expect, test, vi } from 'vitest'
import type { UserAuthData } from '#shared/ipc'
import { restoreUserScope } from './stored-user.ts'
import { UserScope } from './user-scope.ts'

const tokenOf = (payload: object) => `e30.${Buffer.from(JSON.stringify(payload)).toString('base64url')}.s`
const signInOf = (record: Partial<UserAuthData> | null) => ({
  initializeLocalData: async () => record as UserAuthData | null,
})

test.each([
  [{ userId: 'a', access_token: tokenOf({ sub: 'b' }) }, 'a'],
  [{ userId: '', access_token: tokenOf({ sub: 'b' }) }, 'b'],
  [{ userId: '', access_token: '' }, null],
  [null, null],
])('a stored sign-in of %o gives the user %s', async (record, userId) => {
  const scope = new UserScope()
  await restoreUserScope(scope, signInOf(record))
  expect(scope.scopedUserId).toBe(userId)
})

test('a sign-in that cannot be read means signed out; a newer one stays', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const scope = new UserScope()
  await restoreUserScope(scope, { initializeLocalData: () => Promise.reject(new Error('Damaged')) })
  expect(scope.scopedUserId).toBeNull()

  const signedIn = new UserScope()
  signedIn.setUserScope('new')
  await restoreUserScope(signedIn, signInOf({ userId: 'stored' }))
  expect(signedIn.scopedUserId).toBe('new')
})

test('listeners hear each change once, also after one of them failed', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const scope = new UserScope()
  const heard: unknown[] = []
  scope.userScopeListeners.push(
    () => {
      throw new Error('Busy')
    },
    (...change) => heard.push(change),
  )
  for (const userId of [null, null, 'a', 'a', 'b', null]) scope.setUserScope(userId)
  expect(heard).toEqual([
    [null, undefined],
    ['a', null],
    ['b', 'a'],
    [null, 'b'],
  ])
})
