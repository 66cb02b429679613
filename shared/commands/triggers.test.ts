import { expect, it } from 'vitest'
import { corroboratesCommandTrigger, matchesCommandTrigger, startsWithCommandTrigger } from './index.ts'

it.each([
  ['open', ['open'], true],
  ['Open, notes!', ['close', ' OPEN '], true],
  ['opening', ['open'], false],
  ['', ['open'], false],
  ['!', ['?'], false],
  ['写 你好', ['写'], true],
])('whether "%s" begins with one of %j: %s', (text, triggers, begins) => {
  expect(startsWithCommandTrigger(text, triggers)).toBe(begins)
})

it.each([
  ['jumpp', ['jump'], false, true],
  ['jum', ['jump'], false, false],
  ['open mail', ['open'], false, false],
  ['open mail', ['open'], true, true],
  ['öpen mail', ['open mail'], false, true],
  ['', [''], true, false],
])(
  'whether "%s" is one of %j, with a prefix allowed or not (%s): %s',
  (text, triggers, allowPrefix, matches) => {
    expect(matchesCommandTrigger(text, triggers, { allowPrefix })).toBe(matches)
  },
)

it.each([
  ['jumpp', ['jump'], true],
  ['opn mail', ['open mail'], false],
  ['the mail, please open it', ['open mail'], true],
  ['mail', ['open mail'], false],
  [' ', ['open'], false],
  ['open', ['...'], false],
])('whether "%s" holds every word of one of %j: %s', (text, triggers, corroborates) => {
  expect(corroboratesCommandTrigger(text, triggers)).toBe(corroborates)
})
