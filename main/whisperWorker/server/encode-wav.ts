import { DEFAULT_SAMPLE_RATE } from '#shared/audio'

const HEADER_BYTES = 44
const PCM = 1
const BYTES_PER_SAMPLE = 2

/** Writes mono samples, from -1 to 1, as a WAV file with 16 bits for each. */
export const encodeWav = (
  samples: Float32Array,
  sampleRate = DEFAULT_SAMPLE_RATE,
): Uint8Array<ArrayBuffer> => {
  const dataBytes = samples.length * BYTES_PER_SAMPLE
  const bytes = new Uint8Array(HEADER_BYTES + dataBytes)
  const view = new DataView(bytes.buffer)
  const text = (at: number, value: string) => bytes.set(Buffer.from(value, 'latin1'), at)
  text(0, 'RIFF')
  view.setUint32(4, HEADER_BYTES - 8 + dataBytes, true)
  text(8, 'WAVEfmt ')
  view.setUint32(16, 16, true)
  view.setUint16(20, PCM, true)
  view.setUint16(22, 1, true)
  view.setUint32(24, sampleRate, true)
  view.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true)
  view.setUint16(32, BYTES_PER_SAMPLE, true)
  view.setUint16(34, 8 * BYTES_PER_SAMPLE, true)
  text(36, 'data')
  view.setUint32(40, dataBytes, true)
  let at = HEADER_BYTES
  for (const sample of samples) {
    const value = Math.max(-1, Math.min(1, sample))
    view.setInt16(at, value * (value < 0 ? 0x8000 : 0x7fff), true)
    at += BYTES_PER_SAMPLE
  }
  return bytes
}
