import { afterEach, describe, expect, vi } from 'vitest'
import { runSharedCases } from '../testing/index.ts'
import { held } from './testing/automation.ts'
import { Programs } from './testing/programs.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

let heldAtRest = 0
describe.each([
  ['a group', 50026],
  ['a text', 50020],
  ['an item of a list', 50007],
])('where the editor of a page is %s', (_, editor) => {
  runSharedCases(() => {
    const programs = new Programs(editor)
    heldAtRest = held
    return programs
  })
})
afterEach(() => expect(held, 'what was taken and not given back').toBe(heldAtRest))
