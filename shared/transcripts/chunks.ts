import { systemClock, wait } from '#shared/lib'

/** Where a piece of a recording begins, and the sample after its last one. */
interface SampleRange {
  readonly start: number
  readonly end: number
}

const FRAME_SECONDS = 0.05
/** They take some milliseconds. */
const FRAMES_IN_ONE_GO = 1800
/** Quieter than this nobody speaks. */
const VOICE_LOUDNESS = 0.0025
/** So many quiet frames part what is said before from what is said after: 4 s. */
const PAUSE_FRAMES = 80
/** Words begin and end more quietly than they are. */
const MARGIN_SECONDS = 0.3
const CUT_SECONDS = 0.1

const energyOf = (samples: Float32Array, start: number, end: number): number => {
  let sum = 0
  for (let at = start; at < end; at++) sum += (samples[at] ?? 0) ** 2
  return sum
}

/** Hours of sound in one go would hold up everything else that the process does, such as typing. */
const letOthersWork = () => wait(systemClock, 0)

/** Where somebody speaks, without the long pauses. */
const findSpeech = async (samples: Float32Array, sampleRate: number): Promise<SampleRange[]> => {
  const frame = Math.max(1, Math.round(FRAME_SECONDS * sampleRate))
  const regions: { first: number; last: number }[] = []
  for (let index = 0; index * frame < samples.length; index++) {
    if ((index + 1) % FRAMES_IN_ONE_GO === 0) await letOthersWork()
    const start = index * frame
    const end = Math.min(start + frame, samples.length)
    if (Math.sqrt(energyOf(samples, start, end) / (end - start)) < VOICE_LOUDNESS) continue
    const region = regions.at(-1)
    if (region && index - region.last <= PAUSE_FRAMES) region.last = index
    else regions.push({ first: index, last: index })
  }
  const margin = Math.round(MARGIN_SECONDS * sampleRate)
  return regions.map(({ first, last }) => ({
    start: Math.max(0, first * frame - margin),
    end: Math.min(samples.length, (last + 1) * frame + margin),
  }))
}

/** The middle of the quietest moment around a place. */
const findQuiet = (samples: Float32Array, around: number, span: number, sampleRate: number): number => {
  const length = Math.max(1, Math.round(CUT_SECONDS * sampleRate))
  let quietest = { at: around - span, energy: Number.POSITIVE_INFINITY }
  for (let at = around - span; at + length <= around + span; at += length) {
    const energy = energyOf(samples, at, at + length)
    if (energy < quietest.energy) quietest = { at, energy }
  }
  return quietest.at + Math.floor(length / 2)
}

/** The pieces in which a recording is written down: only what is said, cut where it is quiet. */
export const planTranscriptionChunks = async (
  samples: Float32Array,
  sampleRate: number,
  longestSeconds = 60,
  searchSeconds = 10,
): Promise<SampleRange[]> => {
  const longest = Math.round(longestSeconds * sampleRate)
  const span = Math.round(searchSeconds * sampleRate)
  const chunks: SampleRange[] = []
  for (const { start, end } of await findSpeech(samples, sampleRate)) {
    let from = start
    while (end - from > longest + span) {
      await letOthersWork()
      const cut = findQuiet(samples, from + longest, span, sampleRate)
      chunks.push({ start: from, end: cut })
      from = cut
    }
    if (from < end) chunks.push({ start: from, end })
  }
  return chunks
}
