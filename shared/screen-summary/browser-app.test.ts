import { expect, test } from 'vitest'
import { isBrowserApp } from './index.ts'

test.each([
  ['Google Chrome', true],
  ['chromium-browser', true],
  ['msedge.exe', true],
  ['Microsoft Edge', true],
  ['firefox_esr', true],
  ['Ledger Live', false],
  ['Knowledge Base', false],
  ['Operations Manager', false],
  ['Archive', false],
])('%s is a browser: %s', (name, isBrowser) => {
  expect(isBrowserApp(name)).toBe(isBrowser)
})
