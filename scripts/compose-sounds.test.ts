import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { soundCueCategories } from '#shared/sounds'
import { root } from './lib/paths.mjs'
import { loudnessOf, SAMPLE_RATE } from './lib/synthesis.mjs'

const folder = join(root, 'renderer/main_window/sounds/clips')
const clips = Object.keys(soundCueCategories).map((cue) => {
  const file = readFileSync(join(folder, `${cue}.wav`))
  expect(file.readUInt32LE(24)).toBe(SAMPLE_RATE)
  const samples = new Int16Array(file.buffer.slice(file.byteOffset + 44, file.byteOffset + file.length))
  return { cue, samples: Float64Array.from(samples, (sample) => sample / 32_768) }
})

const HOP = SAMPLE_RATE / 100
const FRAMES = 60
/** A short wave of every semitone over four octaves, as cosine and sine. */
const waves = Array.from({ length: 48 }, (_, step) => {
  const turn = (2 * Math.PI * 220 * 2 ** (step / 12)) / SAMPLE_RATE
  const wave = (shape: (angle: number) => number) =>
    Float64Array.from(
      { length: 4 * HOP },
      (_, at) => Math.sin((Math.PI * at) / (4 * HOP)) ** 2 * shape(turn * at),
    )
  return [wave(Math.cos), wave(Math.sin)] as const
})

/** How much of each semitone is heard in each hundredth of a second, as a vector of length 1. */
const heard = (samples: Float64Array): number[] => {
  const picture = Array.from({ length: FRAMES }, (_, frame) => {
    const piece = samples.subarray(frame * HOP, (frame + 4) * HOP)
    const amount = (wave: Float64Array) =>
      piece.reduce((sum, sample, at) => sum + sample * (wave[at] ?? 0), 0)
    return waves.map(([cosine, sine]) => Math.sqrt(Math.hypot(amount(cosine), amount(sine))))
  }).flat()
  const size = Math.hypot(...picture)
  return picture.map((value) => value / size)
}

/** 1 for the same sound, also when one of them begins a little later. */
const likeness = (a: number[], b: number[]): number => {
  const shifted = (frames: number) =>
    a.reduce((sum, value, index) => sum + value * (b[index + frames * waves.length] ?? 0), 0)
  return Math.max(...[-6, -4, -2, 0, 2, 4, 6].map(shifted))
}

test('each sound is short, begins and ends without a click, and all are equally soft', () => {
  expect(readdirSync(folder)).toHaveLength(clips.length)
  for (const { cue, samples } of clips) {
    const peak = samples.reduce((highest, sample) => Math.max(highest, Math.abs(sample)), 0)
    expect(samples.length / SAMPLE_RATE, cue).toBeLessThan(0.5)
    expect(peak, cue).toBeLessThan(0.5)
    for (const edge of [samples.subarray(0, 12), samples.subarray(-12)])
      expect(Math.max(...edge.map(Math.abs)), cue).toBeLessThan(0.01)
    expect(Math.abs(loudnessOf(samples) + 21), cue).toBeLessThan(0.2)
  }
})

test('no two sounds can be taken for each other', () => {
  const sounds = clips.map(({ cue, samples }) => ({ cue, picture: heard(samples) }))
  const alike = sounds.flatMap((a, index) =>
    sounds
      .slice(index + 1)
      .filter((b) => likeness(a.picture, b.picture) > 0.8)
      .map((b) => `${a.cue} and ${b.cue}`),
  )
  expect(alike).toEqual([])
})
