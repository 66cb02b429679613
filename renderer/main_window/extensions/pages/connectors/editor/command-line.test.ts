import { array, assert, property, string } from 'fast-check'
import { expect, test } from 'vitest'
import { joinArguments, splitArguments } from './command-line.ts'

test.each([
  ['-y  @scope/server', ['-y', '@scope/server']],
  ['--root "C:\\My documents\\" --quiet', ['--root', 'C:\\My documents\\', '--quiet']],
  [`--filter='{"a": 1}' ""`, ['--filter={"a": 1}', '']],
  ["it's", ["it's"]],
])('%s', (line, args) => {
  expect(splitArguments(line)).toEqual(args)
})

test('arguments come back from their line as they were', () => {
  assert(
    property(array(string()), (args) => {
      expect(splitArguments(joinArguments(args))).toEqual(args)
    }),
  )
})
