/** Programs that every system's module is tried with, and what it must answer. */
export { runSharedCases } from './cases.ts'
export type { Program, Stage, Widget } from './programs.ts'
