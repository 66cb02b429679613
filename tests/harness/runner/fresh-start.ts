/**
 * Unit tests share their modules and their page with the files before them, since loading those takes longer
 * than the tests do. What a file leaves behind goes here, so that the next one begins as if it were the first.
 */
import { afterAll, afterEach, beforeEach, expect, vi } from 'vitest'
import { forgetSubscriptions } from '#shared/events/testing'
import { i18n } from '#shared/localization'
import { loadWordings } from '#shared/wordings'
import { forgetListeners } from '../../../main/shell/testing/electron.ts'
import { underway } from '../../../renderer/main_window/controls/commands/underway.ts'
import { restoreStores } from './remembered-stores.ts'

// Whoever is listened to has them.
await loadWordings()

/**
 * Where a text is missing people would read its key. Many keys are put together only when they are needed, so nobody
 * finds that out before they are shown. What some tests write in the place of a key has a capital.
 */
const missingTexts = new Set<string>()
Object.assign(i18n.options, {
  saveMissing: true,
  missingKeyHandler: (_languages: unknown, namespace: string, key: string, shown: string) => {
    if (/^[a-z]/.test(shown) && key.startsWith(shown)) missingTexts.add(`${namespace}:${key}`)
  },
})
afterEach(() => {
  const missing = [...missingTexts]
  missingTexts.clear()
  expect(missing, 'keys without a text').toEqual([])
})

const hasPage = typeof document !== 'undefined'
/** Components write theirs once, for all that follow; a test that shows a whole page takes them away. */
const styles = hasPage ? [...document.head.querySelectorAll('style')] : []
const library = hasPage ? await import('@testing-library/react') : undefined
library?.configure({ asyncUtilTimeout: 30_000 })

/**
 * Timers that a test leaves behind would reach into the ones after it: the message that one of them shows would
 * go because another was due. The short ones belong to the libraries.
 */
const LONG_MS = 1000
const { setTimeout: startTimer } = globalThis
const leftTimers = new Set<ReturnType<typeof setTimeout>>()
const remember = (...args: Parameters<typeof setTimeout>) => {
  const timer = startTimer(...args)
  if (Number(args[1]) >= LONG_MS) leftTimers.add(timer)
  return timer
}
beforeEach(() => {
  if (globalThis.setTimeout === startTimer) globalThis.setTimeout = Object.assign(remember, startTimer)
})
afterEach(() => {
  for (const timer of leftTimers) clearTimeout(timer)
  leftTimers.clear()
  if (globalThis.setTimeout === (remember as unknown)) globalThis.setTimeout = startTimer
})

afterAll(async () => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  library?.cleanup()
  // A module that still loads when its file ends is lost, and every later file that needs it would fail.
  await vi.dynamicImportSettled()
  forgetListeners()
  forgetSubscriptions()
  // A command whose timer went with its test never ends, and would have later files wait for it.
  underway.clear()
  if (hasPage) {
    document.body.replaceChildren()
    for (const name of document.documentElement.getAttributeNames())
      document.documentElement.removeAttribute(name)
    document.head.append(...styles.filter(({ isConnected }) => !isConnected))
    localStorage.clear()
    sessionStorage.clear()
  }
  restoreStores()
})
