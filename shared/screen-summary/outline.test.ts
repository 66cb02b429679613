import { describe, expect, it } from 'vitest'
import { buildScreenOutline, summarizeScreen } from './index.ts'
import { screenOf } from './testing/screen-of.ts'

const footer =
  'Act on a control by its ref: click_element with ref="e4", or type_text with ref="e9" to type into a field.'
const lines = (text: string, appName?: string) =>
  buildScreenOutline(screenOf(text, appName)).text.replace(`\n\n${footer}`, '').split('\n')

it('lists controls by section, dialogs first, with headings and short texts', () => {
  const screen = screenOf(`
Window "notes.txt"
  Button "Close"
  ToolBar
    Button "Save" disabled
    Edit "Search" focused
  Pane
    Text "Chapter" h2
    Text "Once upon"
    Text "a time"
    CheckBox "Done" selected
  ToolBar
    ScrollBar
      Button "Up"
  Window "Find"
    Edit "Find what" value=cat
    Edit "Code" password value=cat
    Button id=go
    Button
      Text "Go"
      Text "on"
      Text "Go"
  Text "The end"
Window "Another"
  Button "Never seen"`)
  const { text, refs, elementCount, omittedCount } = buildScreenOutline(screen)
  expect(text).toBe(`Screen: Editor — "notes.txt"
A dialog is open; it is listed first.
Focused: [e2] field "Search" (empty) (focused)

## Dialog "Find"
  [e4] field "Find what" = "cat"
  [e5] field "Code" (password)
  [e6] button "#go"
  [e7] button "Go · on"
## Toolbar
  [e1] button "Save" (disabled)
  [e2] field "Search" (empty) (focused)

## Chapter
text: Once upon a time
[e3] checkbox "Done" (selected)
text: The end

${footer}`)
  expect([elementCount, omittedCount]).toEqual([7, 0])
  expect(refs.get('e4')).toEqual({
    ref: 'e4',
    name: 'Find what',
    controlType: 'Edit',
    runtimeIds: [1, 14],
    processId: 1,
    appName: 'Editor',
    section: 'Dialog "Find"',
  })
  expect(summarizeScreen(screen)).toBe('Dialog "Find", Toolbar, Chapter')
})

it('describes a web page apart from the browser around it', () => {
  const text = `
Window "Inbox"
  Tab
    TabItem "News"
    TabItem "Inbox" selected
    TabItem "Maps"
  ToolBar
    Button "Back" off
    Button "Reload"
    Button "Extensions"
    Edit "Address and search bar" value=example.org
  Document "Old page" off
    Document "Help"
      Text "Small"
  Document "Inbox"
    Hyperlink "First letter" value=https://example.org/1
    Button "Close"
`
  expect(lines(text, 'Google Chrome')).toEqual([
    'Screen: Google Chrome — "Inbox"',
    '3 tabs are open; this one is "Inbox".',
    '',
    '## Browser',
    '  [e1] button "Back"',
    '  [e2] button "Reload"',
    '  [e3] field "Address and search bar" = "example.org"',
    '## Page "Inbox"',
    '  [e4] link "First letter"',
    '  [e5] button "Close"',
  ])
})

describe('keeps short', () => {
  const list = (count: number) =>
    Array.from({ length: count }, (_, at) => `    ListItem "Item ${at}"`).join('\n')

  it('lists: twelve entries and how many more there are', () => {
    const { text, omittedCount, refs } = buildScreenOutline(
      screenOf(`Window "x"\n  List "Files"\n${list(20)}\n  Button "Open"`),
    )
    expect(text).toContain('[e12] item "Item 11"\n  …and 8 more items')
    expect(text).toContain('…8 more controls are not listed.')
    expect([omittedCount, refs.get('e13')?.name]).toEqual([8, 'Open'])
  })

  it('the number of controls, texts and the whole', () => {
    const long = `Window "x"\n  Pane\n    Text "${'word '.repeat(60)}"\n    Text "lost"\n${list(60).replaceAll('ListItem', 'Button')}`
    const { text, elementCount, omittedCount } = buildScreenOutline(screenOf(long), { maxElements: 50 })
    expect([elementCount, omittedCount]).toEqual([50, 10])
    expect(/text: (.*)/.exec(text)?.[1]).toHaveLength(240)
    expect(text).not.toContain('lost')

    const short = buildScreenOutline(screenOf(long), { maxChars: 600 }).text
    const [last, before] = short.split('\n').toReversed()
    expect(last).toBe('…the rest of the screen was cut to keep this short.')
    expect(before).toMatch(/^\[e\d+\] button "Item \d+"$/)
  })
})

it.each([
  ['a group with one thing has no title', 'Group "Options"\n    Button "A"', ['[e1] button "A"']],
  [
    'a group with two has one',
    'Group "Options"\n    Button "A"\n    Button "B"',
    ['## Group "Options"', '  [e1] button "A"', '  [e2] button "B"'],
  ],
  [
    'an empty list can be acted on itself',
    'List "Files" interactive',
    ['## List "Files"', '  [e1] list "Files"'],
  ],
  [
    'what is out of sight is left out, unless it has the focus',
    'Button "A" off\n  Button "B" off focused',
    ['[e1] button "B" (focused)'],
  ],
  ['markup and runs of commas say nothing', 'Button "<b>Save</b> ,, , as,  "', ['[e1] button "Save, as"']],
])('%s', (_, inside, expected) => {
  const found = lines(`Window\n  ${inside}`)
  expect(found.slice(found.indexOf('') + 1)).toEqual(expected)
})

it('says so when there is nothing to read', () => {
  expect(buildScreenOutline([]).text).toBe('Nothing on screen could be read.')
  expect(summarizeScreen([])).toBeNull()
})
