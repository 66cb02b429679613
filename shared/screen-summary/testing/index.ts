/** Screens for tests. */
export { screenOf } from './screen-of.ts'
