import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test } from 'vitest'
import { timeLimit } from './time-limit.ts'

test('a time limit comes, also when memory was cleared up meanwhile', async () => {
  setFlagsFromString('--expose-gc')
  const clearUp = runInNewContext('gc') as () => void
  const signal = AbortSignal.any([new AbortController().signal, timeLimit(100)])
  await new Promise((resolve) => setTimeout(resolve, 10))
  clearUp()
  await expect.poll(() => signal.aborted).toBe(true)
})
