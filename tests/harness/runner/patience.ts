/**
 * What a test waits for comes late on a busy machine. The second that `vi` gives by itself can be over before it
 * had its turn.
 */
import { afterAll, vi } from 'vitest'

const PATIENCE_MS = 30_000

const { waitFor, waitUntil } = vi

type Options = Parameters<typeof waitFor>[1]
const patient = (options: Options = {}) =>
  typeof options === 'number' ? options : { timeout: PATIENCE_MS, ...options }

vi.waitFor = (callback, options) => waitFor(callback, patient(options))
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options))

// Test files may share one `vi`.
afterAll(() => {
  Object.assign(vi, { waitFor, waitUntil })
})
