import { expect, test, vi } from 'vitest'
import { getUserIdFromAccessToken } from './access-token.ts'

const tokenOf = (payload: unknown) =>
  `e30.${Buffer.from(JSON.stringify(payload)).toString('base64url')}.signature`

test.each([
  [{ sub: '7', userId: '' }, '7'],
  [{ nameid: 'a', sub: 'b' }, 'a'],
  [{ nameid: 12, sub: 'b' }, 'b'],
  [{ 'http://schemas.xmlsoap.org/ws/2005/05/identity/claims/nameidentifier': 'ü≥>' }, 'ü≥>'],
  [{ name: 'x' }, null],
])('the payload %o names the user %s', (payload, id) => {
  expect(getUserIdFromAccessToken(tokenOf(payload))).toBe(id)
})

test('what is no token names nobody, and its text stays out of the log', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const notJson = `e30.${Buffer.from('hunter2').toString('base64url')}`
  for (const token of [null, undefined, '', 'onepart', notJson, tokenOf(null), 'a.%%%'])
    expect(getUserIdFromAccessToken(token)).toBeNull()
  expect(warn).toHaveBeenCalledTimes(3)
  expect(JSON.stringify(warn.mock.calls)).not.toContain('hunter')
})
