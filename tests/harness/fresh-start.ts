/**
 * Unit tests share their modules and their page with the files before them, since loading those takes longer
 * than the tests do. What a file leaves behind goes here, so that the next one begins as if it were the first.
 */
import { afterAll, vi } from 'vitest'
import { forgetListeners } from '../../main/shell/testing/electron.ts'
import { restoreStores } from './stores.ts'

const hasPage = typeof document !== 'undefined'
const library = hasPage ? await import('@testing-library/react') : undefined
library?.configure({ asyncUtilTimeout: 15_000 })

afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  forgetListeners()
  library?.cleanup()
  if (hasPage) {
    document.body.replaceChildren()
    localStorage.clear()
    sessionStorage.clear()
  }
  restoreStores()
})
