import { expect, test } from 'vitest'
import { decodeWavForWhisper, WavDecodeError } from './decode-wav.ts'

const chunk = (name: string, body: Buffer, size = body.length) => {
  const head = Buffer.alloc(8)
  head.write(name, 'latin1')
  head.writeUInt32LE(size, 4)
  return Buffer.concat([head, body, Buffer.alloc(body.length % 2)])
}
const format = (tag: number, bits: number, { channels = 1, rate = 16_000, frameBytes = 0 } = {}) => {
  const body = Buffer.alloc(16)
  body.writeUInt16LE(tag, 0)
  body.writeUInt16LE(channels, 2)
  body.writeUInt32LE(rate, 4)
  body.writeUInt16LE(frameBytes, 12)
  body.writeUInt16LE(bits, 14)
  return chunk('fmt ', body)
}
const wav = (...chunks: Buffer[]) => Buffer.concat([Buffer.from('RIFF\0\0\0\0WAVE'), ...chunks])
const shorts = (...values: number[]) => Buffer.from(Int16Array.from(values).buffer)
const heard = (file: Buffer) =>
  [...decodeWavForWhisper(file).audio].map((value) => Math.round(value * 1000) / 1000)

test.each<[string, Buffer, number[]]>([
  ['whole numbers', wav(format(1, 16), chunk('data', shorts(0, 16_384, -32_768))), [0, 0.5, -1]],
  [
    'small numbers without a sign',
    wav(format(1, 8), chunk('data', Buffer.from([128, 192, 0]))),
    [0, 0.5, -1],
  ],
  ['three bytes', wav(format(1, 24), chunk('data', Buffer.from([0, 0, 0xc0, 0, 0, 0x40]))), [-0.5, 0.5]],
  ['floats', wav(format(3, 32), chunk('data', Buffer.from(Float32Array.of(0.25).buffer))), [0.25]],
  [
    'two channels, with more after each frame',
    wav(format(1, 16, { channels: 2, frameBytes: 6 }), chunk('data', shorts(16_384, 0, 9, 0, 0, 9))),
    [0.25, 0],
  ],
  [
    'half the rate',
    wav(format(1, 16, { rate: 8000 }), chunk('data', shorts(0, 16_384))),
    [0, 0.25, 0.5, 0.5],
  ],
  ['a recording that goes on', wav(format(1, 16), chunk('data', shorts(16_384), 0)), [0.5]],
  [
    'other things before',
    wav(chunk('LIST', Buffer.from('abc')), format(1, 16), chunk('data', shorts(0))),
    [0],
  ],
  ['the sound before its format', wav(chunk('data', shorts(16_384)), format(1, 16)), [0.5]],
  ['not even one frame', wav(format(1, 16), chunk('data', Buffer.alloc(1))), []],
])('reads %s', (_what, file, samples) => {
  expect(heard(file)).toEqual(samples)
})

test.each<[Buffer, string, boolean]>([
  [Buffer.from('RIFX\0\0\0\0WAVE'), 'Body is not a WAV (RIFF/WAVE) file', true],
  [wav(format(6, 8), chunk('data', Buffer.alloc(2))), 'Unsupported WAV encoding (format 6, 8-bit)', true],
  [wav(format(1, 16)), 'WAV file has no data chunk', false],
  [wav(chunk('data', shorts(0))), 'WAV file has no fmt chunk', false],
  [wav(chunk('fmt ', Buffer.alloc(8))), 'WAV fmt chunk is truncated', false],
  [wav(format(1, 16, { rate: 1 }), chunk('data', Buffer.alloc(20_000))), 'WAV fmt chunk is invalid', false],
])('%#: refuses a file with its reason', (file, message, unsupported) => {
  expect(() => decodeWavForWhisper(file)).toThrow(new WavDecodeError(message, unsupported))
})
