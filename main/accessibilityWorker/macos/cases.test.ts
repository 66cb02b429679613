import { afterEach, describe, expect } from 'vitest'
import { lacksUnix } from '#shared/lib/testing'
import { runSharedCases } from '../testing/index.ts'
import { Programs } from './testing/programs.ts'

let programs: Programs
describe.skipIf(lacksUnix())('on a Mac', () => {
  runSharedCases(() => {
    programs = new Programs()
    return programs
  })
  afterEach(() => expect(programs.stage.fault).toBe(''))
})
