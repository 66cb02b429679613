import { expect, test } from 'vitest'
import { getExternalLoadFailure, isLoginRoute } from './external-load-failure.ts'

const entry = 'norvanta-app://app/'

test.each([
  [-200, 'https://id.example:8443/signin?x=1', 'certificate'],
  [-299, 'https://id.example/', 'certificate'],
  [-199, 'https://id.example/', 'network'],
  [-300, 'http://id.example/', 'network'],
])('error %i of %s counts as %s', (code, url, reason) => {
  expect(getExternalLoadFailure(code, url, entry)).toEqual({ host: 'id.example', reason })
})

test.each([
  [-3, 'https://id.example/', entry],
  [-105, `${entry}#/login`, entry],
  [-105, 'http://127.0.0.1:3000/#/login', 'http://127.0.0.1:3000/'],
  [-105, 'file:///etc/passwd', entry],
  [-105, 'not an address', entry],
])('error %i of %s is no failure of an outside page', (code, url, entryUrl) => {
  expect(getExternalLoadFailure(code, url, entryUrl)).toBeNull()
})

test.each([
  [`${entry}#/login`, true],
  [`${entry}#/LOGIN?next=1`, true],
  [`${entry}#/login/help`, true],
  [`${entry}#/logins`, false],
  [`${entry}#/settings`, false],
  [`${entry}login`, false],
  ['#/login', false],
])('%s shows the login route: %s', (url, login) => {
  expect(isLoginRoute(url)).toBe(login)
})
