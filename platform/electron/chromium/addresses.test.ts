import { expect, test } from 'vitest'
import { Addresses } from './addresses.ts'

const addresses = new Addresses()
addresses.register('norvanta-app')

test.each([
  ['norvanta-app://app/', 'http://app.norvanta-app.localhost/'],
  ['norvanta-app://app/a?b=c#/d', 'http://app.norvanta-app.localhost/a?b=c#/d'],
  ['norvanta-app://app', 'http://app.norvanta-app.localhost'],
  ['--entry=norvanta-app://app/ x', '--entry=http://app.norvanta-app.localhost/ x'],
  ["img-src 'self' norvanta-app://media", "img-src 'self' http://media.norvanta-app.localhost"],
])('%s is %s to the browser, and back', (own, browsers) => {
  expect(addresses.toBrowser(own)).toBe(browsers)
  expect(addresses.fromBrowser(browsers)).toBe(own)
})

test.each([
  'https://app.norvanta-app.localhost/',
  'http://app.norvanta-app.localhost.example/',
  'http://app.norvanta-app.localhost:8080/',
  'http://norvanta-app.example/',
  'http://localhost:3000/',
])('%s is an outside address', (address) => {
  expect(addresses.fromBrowser(address)).toBe(address)
  expect(addresses.toBrowser(address)).toBe(address)
})
