import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import type { SnapshotNode } from '#shared/accessibility'
import { buildScreenOutline } from '#shared/screen-summary'
import { type Measurement, medianTime } from './measurement.ts'

/** A mailbox with 420 letters in a browser: 5,000 elements. */
const readScreen = (): readonly SnapshotNode[] => {
  const file = join(process.cwd(), 'scripts/bench/screen.json.gz')
  return JSON.parse(gunzipSync(readFileSync(file)).toString())
}

export const outline: Measurement = {
  name: 'outline',
  about: 'Describe a screen of 5,000 elements',
  unit: 'ms',
  goal: 20,
  run() {
    const screen = readScreen()
    // Nothing is left out, so this is the most that an outline can cost.
    const everything = { includeOffscreen: true, maxElements: 5000, maxListItems: 5000, maxChars: 1_000_000 }
    return medianTime(50, () => buildScreenOutline(screen, everything))
  },
}
