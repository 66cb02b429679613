import { expect, it } from 'vitest'
import type { AccessibilityElement } from '#shared/accessibility'
import { type TextToType, type TypingManner, writeText } from './text-writer.ts'

const letter = 'Dear Bob,\n\nsee you at ten.\r\n\tAda'

interface Program {
  /** Missing while nobody can tell. */
  readonly appName?: string
  readonly field?: string
  readonly isReadAloud?: boolean
}

/**
 * Writes a text. Gives the pieces that reach the program, as keys or from the clipboard, and whether that was all or what is
 * left.
 */
const write = async (
  { appName, field = '', isReadAloud = false }: Program,
  text: TextToType,
  manner: TypingManner = 'as it comes',
) => {
  const arrived: string[] = []
  const take = (how: string) => async (piece: string) => arrived.push(`${how} ${piece}`) > 0
  const rest = await writeText(text, {
    manner,
    field: appName === undefined ? undefined : ({ appName, name: field } as AccessibilityElement),
    isReadAloud,
    press: async (piece) => ((await take('keys')(piece)) ? null : piece),
    paste: take('paste'),
  })
  return [...arrived, rest ?? true]
}

it.each<[string, Program, string, TypingManner | undefined, (string | boolean)[]]>([
  ['a single line', { appName: 'Slack' }, 'Hi Bob', undefined, ['keys Hi Bob', true]],
  [
    'a letter in a chat',
    { appName: 'Slack' },
    letter,
    undefined,
    ['keys Dear Bob,', `paste ${letter.slice(9)}`, true],
  ],
  ['a new line, said alone', { appName: 'Slack' }, '\n', undefined, ['paste \n', true]],
  [
    'a letter read aloud',
    { appName: 'Slack', isReadAloud: true },
    letter,
    undefined,
    [`paste ${letter}`, true],
  ],
  ['code for an editor', { appName: 'Code' }, 'if (a)', 'whole', ['paste if (a)', true]],
  ['a letter in a terminal', { appName: 'XTerm' }, letter, undefined, [letter]],
  ['one in an editor’s terminal', { appName: 'Code', field: 'Terminal 1, bash' }, letter, 'whole', [letter]],
  ['one where nobody knows the program', {}, letter, undefined, [letter]],
  ['a command', { appName: 'XTerm', isReadAloud: true }, 'ls -la\n', undefined, ['keys ls -la', true]],
  [
    'an own command',
    { appName: 'XTerm' },
    'touch a\n',
    'Enter at the end',
    ['keys touch a', 'keys \n', true],
  ],
  [
    'an own message',
    { appName: 'Slack' },
    'Hi Bob,\nbye\n',
    'Enter at the end',
    ['keys Hi Bob,', 'paste \nbye', 'keys \n', true],
  ],
  ['an own letter in a terminal', { appName: 'XTerm' }, 'a\nb\n', 'Enter at the end', ['a\nb\n']],
  ['commands that are to run', { appName: 'XTerm' }, 'cd a\nls\n', 'with Enter', ['keys cd a\nls\n', true]],
])('%s', async (_name, program, text, manner, arrived) => {
  expect(await write(program, text, manner)).toEqual(arrived)
})

it('a text that is being written is typed up to its first line break, and the rest pasted at its end', async () => {
  const pieces = async function* () {
    yield* ['Dear ', 'Bob,\n', '\nsee you ', 'at ten.\n', 'Ada']
  }
  const rest = '\n\nsee you at ten.\nAda'
  expect(await write({ appName: 'Slack' }, pieces())).toEqual([
    'keys Dear ',
    'keys Bob,',
    `paste ${rest}`,
    true,
  ])
  expect(await write({ appName: 'XTerm' }, pieces())).toEqual(['keys Dear ', 'keys Bob,', '\n\nsee you '])
})

it.each([
  ['can’t be pasted', 'a\nb\n', 'a', '\nb\n'],
  ['is held up while it is typed', 'to be typed\nand pasted\n', 'to be', ' typed\nand pasted\n'],
])('what %s is left, and stands nowhere twice', async (_, text, typed, left) => {
  const pressed: string[] = []
  const rest = await writeText(text, {
    manner: 'Enter at the end',
    field: { appName: 'Slack', name: '' } as AccessibilityElement,
    isReadAloud: false,
    press: async (piece) => {
      pressed.push(piece.slice(0, typed.length))
      return piece.slice(typed.length) || null
    },
    paste: () => Promise.reject(new Error('The clipboard is busy')),
  })
  expect([pressed, rest]).toEqual([[typed], left])
})
