import { readFileSync } from 'node:fs'

/**
 * How long this thread has worked so far, in milliseconds. Unlike a clock it stands still while a busy machine
 * does something else.
 */
export const workedMs = (): number =>
  Number(readFileSync('/proc/thread-self/schedstat', 'utf8').split(' ')[0]) / 1e6
