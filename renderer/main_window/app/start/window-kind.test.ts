// @vitest-environment happy-dom
/// <reference types="vite/client" />
import { beforeEach, expect, test } from 'vitest'
import script from '../../public/window-kind.js?raw'

const open = (address: string) => {
  window.history.replaceState(null, '', address)
  new Function(script)()
}

const links = () => [...document.head.querySelectorAll('link[rel=modulepreload]')]

beforeEach(() => {
  localStorage.clear()
  // The head holds the styles of other tests as well.
  for (const link of links()) link.remove()
})

test.each([
  ['/#/command-feed?noToolbar=true', 'overlay'],
  ['/#/overlay/devices/7/panel', 'overlay'],
  ['/#/', 'standard'],
  ['/#/settings', 'standard'],
])('a window opened at %s is of the kind "%s"', (address, kind) => {
  open(address)
  expect(document.documentElement.dataset.desktopWindowKind).toBe(kind)
})

test.each([
  ['de', './texts-de-1.js'],
  ['zh-hans', './texts-zh-hans-2.js'],
  ['en', undefined],
])('each window fetches the texts in "%s" early', (language, file) => {
  document.documentElement.dataset.texts = './texts-de-1.js ./texts-zh-hans-2.js'
  localStorage.setItem('displayLocale', language)
  open('/#/overlay/devices/7/panel')
  expect(links().map((link) => link.getAttribute('href'))).toEqual(file ? [file] : [])
})

test.each([
  { address: '/#/', isSignedIn: false, files: ['./landing.js'] },
  { address: '/#/', isSignedIn: true, files: ['./home.js', './layout.js'] },
  { address: '/#/overlay/devices/7/panel', isSignedIn: true, files: [] },
])('the window at $address fetches its first page early (signed in: $isSignedIn)', (start) => {
  Object.assign(document.documentElement.dataset, {
    landing: './landing.js',
    account: './home.js ./layout.js',
  })
  if (start.isSignedIn) localStorage.setItem('TAVICOR_REFRESH_TOKEN', 'token')
  open(start.address)
  expect(links().map((link) => link.getAttribute('href'))).toEqual(start.files)
})
