import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { removeFolder } from '#shared/lib/testing'
import { readGgufSlidingWindow, readGgufTensorSizes } from './gguf-header.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'norvanta-gguf-'))
})
afterEach(() => removeFolder(folder))

const u32 = (value: number) => Buffer.from(new Uint32Array([value]).buffer)
const u64 = (value: number) => Buffer.from(new BigUint64Array([BigInt(value)]).buffer)
const text = (value: string) => Buffer.concat([u64(Buffer.byteLength(value)), Buffer.from(value)])
const pair = (key: string, type: number, ...value: Buffer[]) =>
  Buffer.concat([text(key), u32(type), ...value])
const tensor = (name: string, type: number, ...dimensions: number[]) =>
  Buffer.concat([text(name), u32(dimensions.length), ...dimensions.map(u64), u32(type), u64(0)])

const write = (...parts: Buffer[]): string => {
  const path = join(folder, 'model.gguf')
  writeFileSync(path, Buffer.concat(parts))
  return path
}
const model = (metadata: readonly Buffer[], tensors: readonly Buffer[] = [], version = 3) =>
  write(Buffer.from('GGUF'), u32(version), u64(tensors.length), u64(metadata.length), ...metadata, ...tensors)

const words = Array.from({ length: 150_000 }, (_, index) => text(`wörd ${index}`))
/** A vocabulary of some MiB, texts in lists, and plain numbers. */
const before = [
  pair('tokenizer.tokens', 9, u32(8), u64(words.length), ...words),
  pair('lists', 9, u32(9), u64(2), u32(4), u64(1), u32(7), u32(8), u64(1), text('x')),
  pair('tokenizer.scores', 9, u32(6), u64(400_000), Buffer.alloc(1_600_000)),
  pair('general.name', 8, text('M')),
  pair('flag', 7, Buffer.from([1])),
]

test.each([
  ['says it', [pair('gemma.attention.sliding_window', 4, u32(1024))], 1024],
  ['says nothing', [], 0],
  ['says it in another type', [pair('gemma.attention.sliding_window', 10, u64(1024))], 0],
])('a model that %s looks back by its window', async (_, metadata, window) => {
  expect(await readGgufSlidingWindow(model([...before, ...metadata]))).toBe(window)
})

test('only tensors that are asked for are measured', async () => {
  const tensors = [
    tensor('other', 0, 10),
    tensor('a', 12, 4096, 4096),
    tensor('b', 1, 8),
    tensor('new', 99, 8),
  ]
  const sizes = await readGgufTensorSizes(model(before, tensors), ['a', 'b', 'new', 'missing'])
  expect([...sizes]).toEqual([
    ['a', (4096 * 4096 * 144) / 256],
    ['b', 16],
  ])
})

test.each([
  ['Unexpected end of GGUF file', () => write(Buffer.from('GG'))],
  ['Unexpected end of GGUF file', () => write(Buffer.from('GGUF'), u32(3), u64(0), u64(5), text('key'))],
  ['Unexpected end of GGUF file', () => model([pair('endless', 8, u64(2 ** 50))])],
  ['Not a GGUF file', () => write(Buffer.from('<html> Sign in to the hotel’s network'))],
  ['Unsupported GGUF version 1', () => model([], [], 1)],
  ['Unknown GGUF metadata type 77', () => model([pair('key', 77)])],
])('a damaged file is told by "%s"', async (message, create) => {
  await expect(readGgufSlidingWindow(create())).rejects.toThrow(message)
  await expect(readGgufTensorSizes(create(), ['a'])).rejects.toThrow(message)
})
