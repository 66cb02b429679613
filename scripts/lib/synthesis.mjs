/** Small instruments for the application's sounds, and how loud something is to the ear. */

export const SAMPLE_RATE = 24_000

/**
 * @typedef {object} Instrument
 * @property {number} attackMs The time in which a note swells; too short a one is heard as a click.
 * @property {readonly (readonly [ratio: number, level: number, decayMs: number])[]} partials What a note is
 * made of. A partial's decay is the time in which it falls to a third.
 */

const steps = new Map([...'C_D_EF_G_A_B'].map((name, step) => [name, step]))

/** @param {string} pitch */
const frequencyOf = (pitch) => {
  const [name = '', ...rest] = pitch
  const step = (steps.get(name) ?? Number.NaN) + (rest[0] === '#' ? 1 : 0)
  const octave = Number(rest.at(-1))
  return 440 * 2 ** ((step - 9) / 12 + octave - 4)
}

/** @param {number} position Goes from 0 to 1. */
const swell = (position) => (1 - Math.cos(Math.PI * Math.min(Math.max(position, 0), 1))) / 2

const FADE_MS = 40

/**
 * Plays a melody and fades its end, so that it stops without a click.
 * @param {Instrument} instrument
 * @param {string} melody Notes with the millisecond at which each begins: "A4:0 C#5:90".
 * @param {number} lengthMs
 */
export const play = ({ attackMs, partials }, melody, lengthMs) => {
  const samples = new Float64Array(Math.round((lengthMs / 1000) * SAMPLE_RATE))
  for (const note of melody.split(' ')) {
    const [pitch = '', start] = note.split(':')
    const atMs = Number(start)
    for (const [ratio, level, decayMs] of partials) {
      const turn = 2 * Math.PI * frequencyOf(pitch) * ratio
      for (let index = Math.ceil((atMs / 1000) * SAMPLE_RATE); index < samples.length; index++) {
        const ms = (index / SAMPLE_RATE) * 1000 - atMs
        const loudness = level * swell(ms / attackMs) * Math.exp(-ms / decayMs)
        samples[index] = (samples[index] ?? 0) + loudness * Math.sin((turn * ms) / 1000)
      }
    }
  }
  const fade = (FADE_MS / 1000) * SAMPLE_RATE
  return samples.map((sample, index) => sample * swell((samples.length - 1 - index) / fade))
}

/**
 * One section of a recursive filter, in the usual form: b over a.
 * @param {Float64Array} samples
 * @param {readonly [number, number, number]} b
 * @param {readonly [number, number, number]} a
 */
const filter = (samples, [b0, b1, b2], [a0, a1, a2]) => {
  let [x1, x2, y1, y2] = [0, 0, 0, 0]
  return samples.map((x) => {
    const y = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0
    ;[x2, x1, y2, y1] = [x1, x, y1, y]
    return y
  })
}

/**
 * Weighs frequencies as ITU-R BS.1770 does: a shelf for what the head adds, and less of the lowest.
 * @param {Float64Array} samples
 */
const weigh = (samples) => {
  const k = Math.tan((Math.PI * 1681.97) / SAMPLE_RATE)
  const [gain, q] = [10 ** (4 / 20), 0.7072]
  const middle = gain ** 0.4997
  const shelved = filter(
    samples,
    [gain + (middle * k) / q + k * k, 2 * (k * k - gain), gain - (middle * k) / q + k * k],
    [1 + k / q + k * k, 2 * (k * k - 1), 1 - k / q + k * k],
  )
  const low = Math.tan((Math.PI * 38.14) / SAMPLE_RATE)
  return filter(
    shelved,
    [1, -2, 1],
    [1 + low / 0.5 + low * low, 2 * (low * low - 1), 1 - low / 0.5 + low * low],
  )
}

/** The ear takes in a sound over about this long: a shorter one of the same level seems softer. */
const EAR_MS = 200

/**
 * The loudness of the loudest moment, in LUFS.
 * @param {Float64Array} samples
 */
export const loudnessOf = (samples) => {
  const length = (EAR_MS / 1000) * SAMPLE_RATE
  const powers = weigh(samples).map((sample) => sample * sample)
  let [sum, loudest] = [0, 0]
  powers.forEach((power, index) => {
    sum += power - (powers[index - length] ?? 0)
    loudest = Math.max(loudest, sum)
  })
  return -0.691 + 10 * Math.log10(loudest / length)
}

/**
 * Brings a sound to a loudness.
 * @param {Float64Array} samples
 * @param {number} loudness
 */
export const level = (samples, loudness) => {
  const factor = 10 ** ((loudness - loudnessOf(samples)) / 20)
  return samples.map((sample) => sample * factor)
}

const HEADER_BYTES = 44

/** @param {Float64Array} samples */
export const toWav = (samples) => {
  const file = Buffer.alloc(HEADER_BYTES + samples.length * 2)
  file.write('RIFF', 0)
  file.writeUInt32LE(file.length - 8, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20) // whole numbers
  file.writeUInt16LE(1, 22) // one channel
  file.writeUInt32LE(SAMPLE_RATE, 24)
  file.writeUInt32LE(SAMPLE_RATE * 2, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(samples.length * 2, 40)
  samples.forEach((sample, index) => {
    file.writeInt16LE(Math.round(Math.min(Math.max(sample, -1), 1) * 32_767), HEADER_BYTES + index * 2)
  })
  return file
}
