// @vitest-environment happy-dom
/// <reference types="vite/client" />
import { expect, test } from 'vitest'
import script from '../public/window-kind.js?raw'

test.each([
  ['/#/command-feed?noToolbar=true', 'overlay'],
  ['/#/overlay/devices/7/panel', 'overlay'],
  ['/#/', 'standard'],
  ['/#/settings', 'standard'],
])('a window opened at %s is of the kind "%s"', (address, kind) => {
  window.history.replaceState(null, '', address)
  new Function(script)()
  expect(document.documentElement.dataset.desktopWindowKind).toBe(kind)
})
