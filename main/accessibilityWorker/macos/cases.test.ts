import { afterEach, expect } from 'vitest'
import { answersAsTheOthers } from '../testing/index.ts'
import { Programs } from './testing/programs.ts'

let programs: Programs
answersAsTheOthers(() => {
  programs = new Programs()
  return programs
})
afterEach(() => expect(programs.stage.fault).toBe(''))
