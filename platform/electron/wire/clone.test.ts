import fc from 'fast-check'
import { expect, test } from 'vitest'
import { decode, encode } from './clone.ts'

test('whatever can be cloned arrives as its clone', () => {
  const anything = fc.anything({
    withBigInt: true,
    withBoxedValues: true,
    withDate: true,
    withMap: true,
    withSet: true,
    withSparseArray: true,
    withTypedArray: true,
    withUnicodeString: true,
  })
  fc.assert(
    fc.property(anything, (value) => {
      expect(decode(encode(value))).toStrictEqual(structuredClone(value))
    }),
  )
})

test('a part of a buffer travels without the rest', () => {
  const all = new Uint8Array([1, 2, 3, 4, 5, 6, 7, 8])
  const text = encode([all.subarray(2, 4), new Float32Array(all.buffer, 4, 1), Buffer.from('ab')])
  const [part, number, buffer] = decode(text) as [Uint8Array, Float32Array, Uint8Array]
  expect([...part]).toEqual([3, 4])
  expect(part.buffer.byteLength).toBe(2)
  expect(number).toEqual(new Float32Array(all.slice(4).buffer))
  expect(Buffer.from(buffer).toString()).toBe('ab')
})
