import { expect, test } from 'vitest'
import {
  condenseEvents,
  condenseRecording,
  type RecordedClick,
  type RecordedElement,
  type RecordedEvent,
  type RecordedKey,
} from './index.ts'

const search: RecordedElement = { name: 'Search', controlType: 'Edit', section: 'Toolbar' }
const save: RecordedElement = { name: 'Save', controlType: 'Button' }
const addresses: RecordedElement = {
  name: 'Address and search bar',
  controlType: 'Edit',
  appName: 'Google Chrome',
}

let time = 0
const after = (pause: number) => {
  time += pause
  return time
}
const keys = (text: string, element?: RecordedElement, pause = 100): RecordedKey[] =>
  [...text].map((char) => ({ type: 'key', char, epochMs: after(pause), ...(element && { element }) }))
const masked = (count: number, element: RecordedElement): RecordedKey[] =>
  keys('x'.repeat(count), element).map(({ char: _, ...key }) => ({ ...key, redacted: true }))
const key = (
  keyName: string,
  modifiers?: RecordedKey['modifiers'],
  element?: RecordedElement,
): RecordedKey => ({
  type: 'key',
  keyName,
  epochMs: after(100),
  ...(modifiers && { modifiers }),
  ...(element && { element }),
})
const shortcut = (char: string, ...modifiers: NonNullable<RecordedKey['modifiers']>): RecordedKey => ({
  type: 'key',
  char,
  modifiers,
  epochMs: after(100),
})
const click = (
  element?: RecordedElement,
  button: RecordedClick['button'] = 'left',
  pause = 600,
): RecordedEvent => ({
  type: 'click',
  x: 1,
  y: 1,
  button,
  epochMs: after(pause),
  ...(element && { element }),
})
const dictated = (text: string, element: RecordedElement): RecordedEvent => ({
  type: 'text',
  text,
  element,
  epochMs: after(100),
})
const app = (appName: string, name = appName): RecordedEvent => ({
  type: 'app-change',
  element: { appName, name },
  epochMs: after(100),
})
const view = (name: string, appName = 'Google Chrome'): RecordedEvent => ({
  type: 'view-change',
  element: { appName, name },
  screen: 'Page',
  epochMs: after(100),
})
const focus = (element: RecordedElement): RecordedEvent => ({
  type: 'focus-change',
  element,
  epochMs: after(100),
})
const wheel = (scrollDirection: 'up' | 'down', pause = 100): RecordedEvent => ({
  type: 'scroll',
  scrollDirection,
  epochMs: after(pause),
})

test.each<[string, RecordedEvent[], string[]]>([
  ['letters', keys('hello', search), ['Typed "hello" into "Search" edit in Toolbar']],
  ['a long text', keys('a'.repeat(80)), [`Typed "${'a'.repeat(59)}…"`]],
  [
    'a corrected text',
    [...keys('hallo'), ...Array.from({ length: 4 }, () => key('Backspace')), ...keys('ello')],
    ['Typed "hello"'],
  ],
  [
    'a dictated text',
    [dictated('hello ', search), dictated('you', search)],
    ['Typed "hello you" into "Search" edit in Toolbar'],
  ],
  [
    'a pause within a text',
    [...keys('one'), ...keys(' ', undefined, 20_000), ...keys('two')],
    ['Typed "one two"'],
  ],
  ['a line in a terminal', keys('ls', { name: 'Terminal', controlType: 'Window' }), ['Typed "ls"']],
  ['nothing but blanks', keys('   '), []],
  [
    'a password',
    masked(3, { name: 'Password', controlType: 'Edit' }),
    ['Typed a password into "Password" edit (not recorded)'],
  ],
  [
    'texts in two fields',
    [...keys('a', search), focus(save), ...keys('b', { name: 'To' })],
    ['Typed "a" into "Search" edit in Toolbar', 'Typed "b" into "To"'],
  ],
  [
    'clicks',
    [click(save), click(save, 'right'), click(save, 'middle')],
    ['Clicked "Save" button', 'Right-clicked "Save" button', 'Middle-clicked "Save" button'],
  ],
  [
    'a double click',
    [click(search), click(search, 'left', 200)],
    ['Double-clicked "Search" edit in Toolbar'],
  ],
  [
    'a button that is pressed twice',
    [click(save), click(save, 'left', 200)],
    ['Clicked "Save" button', 'Clicked "Save" button'],
  ],
  ['a click on nothing that is known', [click()], []],
  ['a blank on a slider', keys(' ', { name: 'Volume', controlType: 'Slider' }), ['Pressed Space']],
  [
    'buttons that are pressed with keys',
    [...keys(' ', save), key('Enter', undefined, save), key('Enter', undefined, search)],
    ['Clicked "Save" button', 'Clicked "Save" button', 'Pressed Enter'],
  ],
  ['a blank in a text', keys('a b', search), ['Typed "a b" into "Search" edit in Toolbar']],
  [
    'keys',
    [key('Enter'), key('ArrowDown'), key('CapsLock'), key('Tab', ['Shift'])],
    ['Pressed Enter', 'Pressed ArrowDown', 'Pressed Shift+Tab'],
  ],
  [
    'shortcuts',
    [shortcut('s', 'Control'), shortcut('V', 'Control', 'Shift'), shortcut('e', 'Meta')],
    ['Pressed Ctrl+S', 'Pressed Ctrl+Shift+V', 'Pressed Win+E'],
  ],
  [
    'turns of the wheel',
    [wheel('down'), wheel('down', 1000), wheel('down', 1000), wheel('up'), wheel('up', 2000)],
    ['Scrolled down', 'Scrolled up', 'Scrolled up'],
  ],
  [
    'programs, also when somebody passes through one',
    [app('Files'), app('Notes'), click(save), app('Notes')],
    ['Opened Notes', 'Clicked "Save" button'],
  ],
  [
    'a change of programs by keys',
    [app('Notes'), key('Enter'), key('Tab', ['Alt']), app('Mail')],
    ['Opened Notes', 'Pressed Enter', 'Opened Mail'],
  ],
  [
    'a change of programs in the task bar',
    [click({ name: 'Mail - 1 running window' }), app('Mail')],
    ['Opened Mail'],
  ],
  [
    'an address',
    [app('Google Chrome'), click(addresses), ...keys('a.example/b', addresses), key('Enter'), view('A page')],
    ['Opened https://a.example/b'],
  ],
  [
    'an address after a shortcut, in a browser whose field has another name',
    [
      app('Google Chrome'),
      click({ ...save, appName: 'Google Chrome' }),
      shortcut('l', 'Control'),
      ...keys('http://localhost:80', { name: 'Adresse', appName: 'Google Chrome' }),
      key('Enter'),
    ],
    ['Opened Google Chrome', 'Clicked "Save" button', 'Opened http://localhost:80'],
  ],
  ...[
    'Adress- und Suchleiste',
    'Rechercher avec Google ou saisir une adresse',
    'Barra de direcciones y de búsqueda',
    'Buscar con Google o introducir una dirección',
    'Barra degli indirizzi e di ricerca',
    'アドレス検索バー',
    '地址和搜索栏',
  ].map((name): [string, RecordedEvent[], string[]] => [
    `a page that somebody opened by “${name}”`,
    [
      app('Google Chrome'),
      click({ ...addresses, name }),
      ...keys('sbb.ch', { ...addresses, name }),
      key('Enter'),
    ],
    ['Opened https://sbb.ch'],
  ]),
  ['a search', [...keys('green  tea', addresses), key('Enter')], ['Searched for "green tea"']],
  [
    'a search in another program',
    [...keys('tea', search), key('Enter')],
    ['Typed "tea" into "Search" edit in Toolbar', 'Pressed Enter'],
  ],
  [
    'pages that open by themselves',
    [
      app('Google Chrome'),
      click({ name: 'Inbox', controlType: 'Hyperlink' }),
      view('Loading'),
      view('Inbox'),
    ],
    ['Opened Google Chrome', 'Clicked "Inbox" hyperlink', 'Went to "Inbox"'],
  ],
  [
    'titles that change while somebody writes',
    [app('Notes'), ...keys('a'), view('*a', 'Notes'), ...keys('b')],
    ['Opened Notes', 'Typed "ab"'],
  ],
])('condenses %s', (_, events, titles) => {
  expect(condenseEvents(events).map(({ title }) => title)).toEqual(titles)
})

test('keeps all of what was typed, and nothing of a password', () => {
  const [long, secret] = condenseEvents([...keys('a'.repeat(80)), ...masked(2, { name: 'Password' })])
  expect(long?.toolArgs).toEqual({ text: 'a'.repeat(80) })
  expect(secret?.toolArgs).toEqual({ into: '"Password"' })
})

test('keeps the first 200 of 250 actions', () => {
  const events = Array.from({ length: 250 }, (_, at) => key(`F${at}`))
  const steps = condenseEvents(events)
  expect([steps.length, steps[199]?.title]).toEqual([200, 'Pressed F199'])
})

test('what is said belongs to the step before it', () => {
  time = 0
  const events = [key('Enter'), key('Tab')]
  const narration = [
    [500, ' and\nlast '],
    [0, 'first'],
    [300, '  '],
    [400, 'then'],
  ].map(([startEpochMs, text]) => ({ startEpochMs: Number(startEpochMs), endEpochMs: 0, text: String(text) }))
  expect(condenseRecording(events, narration).map(({ thinking }) => thinking)).toEqual([
    'first',
    'then and last',
  ])
  expect(condenseRecording([], narration)).toEqual([])
  expect(condenseRecording(events, narration, { maxSteps: 1 }).map(({ thinking }) => thinking)).toEqual([
    'first',
  ])
})
