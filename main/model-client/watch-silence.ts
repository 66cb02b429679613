/** A server that hasn't written a word between two looks and the next hangs. The computer may have slept once. */
const LOOK_MS = 60_000

/** Gives up a server that doesn't begin in this time, or stops in the middle of a text. */
export const watchSilence = (beginMs: number, giveUp: (problem: string) => void) => {
  const tell = (silentMs: number) =>
    giveUp(`llama-server produced no output within ${Math.round(silentMs / 1000)}s`)
  const beginning = setTimeout(() => tell(beginMs), beginMs)
  let hasBegun = false
  let silentLooks = 0
  const looks = setInterval(() => {
    if (hasBegun && ++silentLooks === 2) tell(2 * LOOK_MS)
  }, LOOK_MS)
  return {
    /** The server has written something. */
    hear: (): void => {
      clearTimeout(beginning)
      hasBegun = true
      silentLooks = 0
    },
    end: (): void => {
      clearTimeout(beginning)
      clearInterval(looks)
    },
  }
}
