import { expect, it } from 'vitest'
import { encodeText } from './automation/windows.ts'

it('Windows gets each character as it is, and a tab and the end of a line as keys', () => {
  const records = encodeText('é😀\t\n')
  const events = Array.from({ length: records.length / 40 }, (_, at) => {
    const [type, key, unit, flags] = [0, 8, 10, 12].map((offset) => records.readUInt16LE(at * 40 + offset))
    return { type, key, unit, flags }
  })
  const down = events.filter((_, at) => at % 2 === 0)
  expect(down.map(({ unit }) => unit)).toEqual([0xe9, 0xd83d, 0xde00, 0x0f, 0x1c])
  expect(down.map(({ key }) => key)).toEqual([0, 0, 0, 9, 13])
  expect(down.map(({ flags }) => flags)).toEqual([4, 4, 4, 0, 0])
  expect(events.filter((_, at) => at % 2 === 1).map(({ flags }) => flags)).toEqual([6, 6, 6, 2, 2])
  expect(new Set(events.map(({ type }) => type))).toEqual(new Set([1]))
})
