import { afterEach, expect, vi } from 'vitest'
import { runSharedCases } from '../testing/index.ts'
import { held } from './testing/automation.ts'
import { Programs } from './testing/programs.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

let heldAtRest = 0
runSharedCases(() => {
  const programs = new Programs()
  heldAtRest = held
  return programs
})
afterEach(() => expect(held, 'what was taken and not given back').toBe(heldAtRest))
