import fc from 'fast-check'
import { expect, it } from 'vitest'
import { jsonPieces, parseInPieces } from './json-pieces.ts'

const anything = fc.oneof(
  fc.jsonValue({ maxDepth: 7 }),
  fc.array(
    fc.record({ id: fc.string(), gone: fc.constant(undefined), at: fc.date({ noInvalidDate: true }) }),
  ),
  fc.constant([undefined, () => 1, new Date(0), '\n', 'a\n]', { toJSON: () => 'own' }]),
)

it('what is written in pieces is the JSON of the whole, and comes back in pieces', async () => {
  await fc.assert(
    fc.asyncProperty(anything, async (value) => {
      const text = [...jsonPieces(value)].join('')
      const whole = JSON.parse(JSON.stringify(value))
      expect(JSON.parse(text)).toEqual(whole)
      expect(await parseInPieces(Buffer.from(text))).toEqual(whole)
    }),
  )
})

it.each(['[\n1,\n2]', '[\n\n]', '[\n1\n,2\n]', '[\n  {\n    "a": 1\n  }\n]'])(
  'the list %j, whose lines somebody else broke, is read too',
  async (text) => expect(await parseInPieces(Buffer.from(text))).toEqual(JSON.parse(text)),
)
