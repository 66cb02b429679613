import { expect, test } from 'vitest'
import { MAX_PHRASE_LENGTH } from '#shared/limits'
import { readSharedProfile } from './index.ts'

const type = (typedPhrase: string) => ({ eventType: 'Type', typedPhrase })
const profile = (macro: object, more: object = {}) => ({
  name: 'Letters',
  configuration: { macros: [{ commands: ['greet'], events: [], ...macro }], ...more },
})

test.each([
  ['a step', profile({ events: [type('Dear Sir')] }), true],
  ['a text without end', profile({ events: [type('x'.repeat(MAX_PHRASE_LENGTH + 1))] }), false],
  [
    'a key held for a year',
    profile({ events: [{ eventType: 'KeyPress', holdTimeMilliseconds: 3e10 }] }),
    false,
  ],
  ['more steps than anybody reads', profile({ events: Array(1001).fill(type('a')) }), false],
  ['no controls', { name: 'Letters' }, false],
])('a shared profile with %s is let in: %s', (_what, shared, isAccepted) => {
  expect(readSharedProfile(shared)).toMatchObject({ isAccepted })
})

test('nothing comes along that no screen would show', () => {
  const hidden = {
    suggestedGeneratePrompts: ['hidden'],
    commandKeyMappings: [
      { key: 'enter', commands: ['go'] },
      { key: 'hidden', commands: ['go'] },
    ],
  }
  const read = readSharedProfile({
    ...profile({ events: [{ eventType: 'Hidden' }] }, hidden),
    secret: 'hidden',
  })
  expect(JSON.stringify(read)).toContain('enter')
  expect(JSON.stringify(read).toLowerCase()).not.toContain('hidden')
})

test('no control is taken for another one, and buttons keep theirs', () => {
  const read = readSharedProfile({
    name: 'Letters',
    configuration: {
      macros: ['one', 'same', 'same'].map((id) => ({ id, commands: [], events: [] })),
      hotkeys: [{ command: 'hotkey_greet', macroLocalId: 'same' }],
    },
  })
  if (!read.isAccepted) throw new Error(read.refusal)
  const { macros, hotkeys } = read.content.configuration
  expect(new Set(macros.map(({ id }) => id)).size).toBe(3)
  expect(hotkeys?.[0]?.macroLocalId).toBe(macros[1]?.id)
})
