import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import type { SnapshotNode } from '#shared/accessibility'
import { buildScreenOutline } from '#shared/screen-summary'
import { type Measurement, medianTime } from './measurement.ts'

/** A mailbox with 420 letters in a browser: 5,000 elements. */
const readScreen = (): string =>
  gunzipSync(readFileSync(join(process.cwd(), 'scripts/bench/screen.json.gz'))).toString()

export const outline: Measurement = {
  name: 'outline',
  about: 'Describe a screen of 5,000 elements',
  unit: 'ms',
  goal: 20,
  async run() {
    const text = readScreen()
    const screen: readonly SnapshotNode[] = JSON.parse(text)
    // Nothing is left out, so this is the most that an outline can cost.
    const everything = { includeOffscreen: true, maxElements: 5000, maxListItems: 5000, maxChars: 1_000_000 }
    const parsing = await medianTime(50, () => JSON.parse(text))
    return {
      value: await medianTime(50, () => buildScreenOutline(screen, everything)),
      baseline: `reading it with JSON.parse: ${parsing.toFixed(2)} ms`,
    }
  },
}
