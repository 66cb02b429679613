import { afterEach, expect } from 'vitest'
import { runSharedCases } from '../testing/index.ts'
import { Programs } from './testing/programs.ts'

let programs: Programs
runSharedCases(() => {
  programs = new Programs()
  return programs
})
afterEach(() => expect(programs.stage.fault).toBe(''))
