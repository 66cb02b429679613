/** The rate that Whisper wants, in samples per second. */
export const WHISPER_RATE = 16_000
/** An hour. A wrong rate in a file's head would take any amount of memory. */
const MOST_SAMPLES = 3600 * WHISPER_RATE
const INTEGERS = 1
const FLOATS = 3
const EXTENSIBLE = 0xfffe

export class WavDecodeError extends Error {
  /** The file may be sound, but nobody here can read its kind. */
  readonly unsupported: boolean

  constructor(message: string, unsupported = false) {
    super(message)
    this.unsupported = unsupported
  }
}

interface Format {
  readonly tag: number
  readonly channels: number
  readonly rate: number
  readonly frameBytes: number
  readonly bits: number
}

type ReadSample = (view: DataView, at: number) => number

const readers: Readonly<Record<string, ReadSample>> = {
  [`${INTEGERS}/8`]: (view, at) => (view.getUint8(at) - 128) / 128,
  [`${INTEGERS}/16`]: (view, at) => view.getInt16(at, true) / 32_768,
  [`${INTEGERS}/24`]: (view, at) => (view.getUint16(at, true) + view.getInt8(at + 2) * 65_536) / 8_388_608,
  [`${INTEGERS}/32`]: (view, at) => view.getInt32(at, true) / 2_147_483_648,
  [`${FLOATS}/32`]: (view, at) => view.getFloat32(at, true),
  [`${FLOATS}/64`]: (view, at) => view.getFloat64(at, true),
}

const textAt = (file: Buffer, at: number): string => file.toString('latin1', at, at + 4)

const readFormat = (file: Buffer, at: number, size: number): Format => {
  if (size < 16 || at + 16 > file.length) throw new WavDecodeError('WAV fmt chunk is truncated')
  const tag = file.readUInt16LE(at)
  const isNested = tag === EXTENSIBLE && size >= 40 && at + 26 <= file.length
  return {
    tag: isNested ? file.readUInt16LE(at + 24) : tag,
    channels: file.readUInt16LE(at + 2),
    rate: file.readUInt32LE(at + 4),
    frameBytes: file.readUInt16LE(at + 12),
    bits: file.readUInt16LE(at + 14),
  }
}

/** Finds how the sound is written, and where. */
const readChunks = (file: Buffer): { readonly format: Format; readonly data: Buffer } => {
  let format: Format | null = null
  let data: Buffer | null = null
  for (let at = 12; at + 8 <= file.length; ) {
    const [name, size, body] = [textAt(file, at), file.readUInt32LE(at + 4), at + 8]
    if (name === 'fmt ') format = readFormat(file, body, size)
    else if (name === 'data') {
      // Who writes while recording doesn't know yet how long it will be.
      const isOpen = size === 0 || body + size > file.length
      data = file.subarray(body, isOpen ? file.length : body + size)
      if (format || isOpen) break
    }
    at = body + size + (size % 2)
  }
  if (!format) throw new WavDecodeError('WAV file has no fmt chunk')
  if (!data) throw new WavDecodeError('WAV file has no data chunk')
  return { format, data }
}

const resample = (samples: Float32Array, rate: number): Float32Array => {
  if (rate === WHISPER_RATE || samples.length === 0) return samples
  const length = Math.max(1, Math.round((samples.length * WHISPER_RATE) / rate))
  return Float32Array.from({ length }, (_, index) => {
    const place = (index * rate) / WHISPER_RATE
    const before = Math.min(Math.floor(place), samples.length - 1)
    const [from = 0, to = from] = [samples[before], samples[before + 1]]
    return from + (to - from) * (place - before)
  })
}

/** Makes one channel of a recording, as Whisper wants to hear it. */
export const decodeWavForWhisper = (
  file: Buffer,
): { readonly audio: Float32Array; readonly durationMs: number } => {
  if (file.length < 12 || textAt(file, 0) !== 'RIFF' || textAt(file, 8) !== 'WAVE')
    throw new WavDecodeError('Body is not a WAV (RIFF/WAVE) file', true)
  const { format, data } = readChunks(file)
  const { tag, channels, rate, bits } = format
  const read = readers[`${tag}/${bits}`]
  const sampleBytes = bits / 8
  const frameBytes = format.frameBytes || sampleBytes * channels
  const frames = Math.floor(data.length / frameBytes)
  const isInvalid = channels === 0 || rate === 0 || frames * (WHISPER_RATE / rate) > MOST_SAMPLES
  if (isInvalid) throw new WavDecodeError('WAV fmt chunk is invalid')
  if (!read) throw new WavDecodeError(`Unsupported WAV encoding (format ${tag}, ${bits}-bit)`, true)
  if (frameBytes < sampleBytes * channels) throw new WavDecodeError('WAV fmt chunk is invalid')
  const view = new DataView(data.buffer, data.byteOffset, data.byteLength)
  const mono = new Float32Array(frames)
  for (let frame = 0; frame < frames; frame++) {
    let sum = 0
    for (let channel = 0; channel < channels; channel++)
      sum += read(view, frame * frameBytes + channel * sampleBytes)
    mono[frame] = sum / channels
  }
  return { audio: resample(mono, rate), durationMs: Math.round((frames / rate) * 1000) }
}
