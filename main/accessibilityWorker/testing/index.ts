/** Programs that every system's module is tried with, and what it must answer. */
export { runSharedCases } from './cases.ts'
export { canBePressed, type Program, type Stage, type Widget } from './programs.ts'
