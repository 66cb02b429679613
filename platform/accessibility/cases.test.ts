import { runSharedCases } from '#main/accessibilityWorker/testing'
import { Programs } from './testing/programs.ts'

runSharedCases(() => new Programs())
