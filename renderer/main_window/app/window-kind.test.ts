// @vitest-environment happy-dom
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'

const script = readFileSync(join(import.meta.dirname, '../public/window-kind.js'), 'utf8')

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
