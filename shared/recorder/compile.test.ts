import { expect, test } from 'vitest'
import { compileRecordedSteps, planSegments, type RecordedStep } from './index.ts'

const step = (toolName: RecordedStep['toolName'], toolArgs: RecordedStep['toolArgs'] = {}): RecordedStep => ({
  title: 'A step',
  toolName,
  toolArgs,
  timestamp: 0,
})
const click = (name: string, more = {}) => step('click', { target: `"${name}" button`, ...more })

/** Each call as one short text. */
const callsOf = (...steps: RecordedStep[]) =>
  compileRecordedSteps(steps).flatMap(({ calls, gap }) =>
    gap ? [gap] : calls.map(({ tool, args }) => [tool, ...Object.values(args ?? {})].join(': ')),
  )

test.each<[string, RecordedStep[], string[]]>([
  ['a program', [step('open_app', { app: 'Notes' })], ['open_app: Notes']],
  ['a page', [step('open_url', { url: 'https://a.example' })], ['open_webpage: https://a.example']],
  ['a search', [step('search', { query: 'tea' })], ['search_browser: tea']],
  ['a click', [click('Save')], ['click_element: Save']],
  ['a name with quotes', [click('Say "hi" now')], ['click_element: Say "hi" now']],
  [
    'a right click',
    [click('File', { button: 'right' })],
    ['click_element: File', 'keyboard_shortcut: Shift+F10'],
  ],
  ['a double click', [click('File', { clicks: 2 })], ['click_element: File', 'keyboard_shortcut: Enter']],
  [
    'the same, stored as text',
    [click('File', { clicks: '2' })],
    ['click_element: File', 'keyboard_shortcut: Enter'],
  ],
  ['a middle click', [click('File', { button: 'middle' })], ['The recording middle-clicked "File".']],
  [
    'a click on something without a name',
    [step('click', { target: 'pane', app: 'Paint' }), step('click')],
    [
      'The recording clicked a control with no name in Paint.',
      'The recording clicked a control with no name.',
    ],
  ],
  [
    'typing into a field that was clicked',
    [click('Name'), step('type', { into: '"Name" edit', text: 'Ada' })],
    ['click_element: Name', 'type_text: Ada'],
  ],
  [
    'typing into a field that was clicked twice',
    [click('Name', { clicks: 2 }), step('type', { into: '"Name" edit', text: 'Ada' })],
    ['click_element: Name', 'keyboard_shortcut: Enter', 'click_element: Name', 'type_text: Ada'],
  ],
  [
    'a text with something pasted into it, and one after another field',
    [
      step('type', { into: '"Name" edit', text: ' Dear ' }),
      step('shortcut', { keys: 'Ctrl+V' }),
      step('press', { key: 'End' }),
      step('type', { into: '"Name" edit', text: ', hello' }),
      step('press', { key: 'Tab' }),
      step('type', { into: '"Name" edit', text: '!' }),
    ],
    [
      'click_element: Name',
      'type_text: Dear ',
      'paste_content',
      'keyboard_shortcut: End',
      'type_text: , hello',
      'keyboard_shortcut: Tab',
      'click_element: Name',
      'type_text: !',
    ],
  ],
  [
    'clicks on a page, of which one has led to another page',
    [
      step('click', { target: '"News" document' }),
      step('type', { text: 'a' }),
      step('click', { target: '"News" document' }),
      step('navigate', { to: 'Weather' }),
    ],
    ['type_text: a', 'The recording went on to "Weather".'],
  ],
  [
    'typing on something that is no field',
    [step('type', { into: '"Next page" hyperlink', text: 'tea' })],
    ['type_text: tea'],
  ],
  [
    'a word that was selected',
    [step('click', { target: '"Name" edit', clicks: 2 }), step('type', { into: '"Name" edit', text: 'Ada' })],
    ['The recording selected text in "Name" with the mouse.', 'type_text: Ada'],
  ],
  [
    'a password, and typing after it',
    [step('type', { into: '"Code" edit' }), step('type', { into: '"Name" edit', text: 'Ada' }), step('type')],
    [
      'A password was typed into "Code". It was not recorded, so ask the user to type it.',
      'click_element: Name',
      'type_text: Ada',
      'A password was typed. It was not recorded, so ask the user to type it.',
    ],
  ],
  [
    'shortcuts',
    ['Cmd+v', 'Ctrl+C', 'ctrl+a', 'Ctrl+Shift+V', 'Ctrl+X'].map((keys) => step('shortcut', { keys })),
    [
      'paste_content',
      'copy_selection',
      'select_all_text',
      'keyboard_shortcut: Ctrl+Shift+V',
      'keyboard_shortcut: Ctrl+X',
    ],
  ],
  [
    'keys',
    ['ArrowDown', 'Tab'].map((key) => step('press', { key })),
    ['keyboard_shortcut: Down', 'keyboard_shortcut: Tab'],
  ],
  [
    'nothing to repeat',
    [step('navigate', { to: 'Inbox' }), step('scroll'), step('open_app'), step('search', { query: ' ' })],
    [],
  ],
])('repeats %s', (_, steps, calls) => {
  expect(callsOf(...steps)).toEqual(calls)
})

test('marks what the person typed, which may be another text next time', () => {
  const compiled = compileRecordedSteps([
    click('Name'),
    step('type', { text: 'Ada' }),
    step('search', { query: 'tea' }),
  ])
  expect(compiled.map(({ recordedInput }) => recordedInput)).toEqual([undefined, true, true])
})

test('splits the calls where the assistant has to find out by itself', () => {
  const compiled = compileRecordedSteps([click('One'), step('type'), click('Two'), click('Three')])
  expect(planSegments(compiled).map((part) => ('calls' in part ? part.calls.length : part.gap))).toEqual([
    1,
    expect.stringContaining('password'),
    2,
  ])
})
