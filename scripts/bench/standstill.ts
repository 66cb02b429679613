import { setTimeout as delay } from 'node:timers/promises'

/** How long everything else had to wait at most while the work went on, in milliseconds. */
export const longestStandstill = async (work: () => Promise<unknown>): Promise<number> => {
  let longest = 0
  let last = performance.now()
  let isOver = false
  const look = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    if (!isOver) setImmediate(look)
  }
  look()
  await work()
  // What the work's last turn cost is seen in the next one.
  await delay(1)
  isOver = true
  return longest
}
