import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import {
  type AccessibilityElement,
  ChangeEventType,
  type Point,
  QueryType,
  ResultType,
  Scope,
} from '#shared/accessibility'
import { createModule } from './module.ts'
import { automationOver, type Control, held, questions } from './testing/automation.ts'
import { Stage } from './testing/stage.ts'
import { UiAutomation } from './ui-automation.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

const [EDITOR, BROWSER, PANEL, NOTES, PIANO] = [100, 200, 300, 400, 500]
const Type = {
  button: 50000,
  edit: 50004,
  link: 50005,
  item: 50007,
  document: 50030,
  window: 50032,
  pane: 50033,
}

let lastId = 0
const done: string[] = []
const control = (
  type: number,
  name: string,
  area: readonly number[],
  more: Omit<Partial<Control>, 'properties'> = {},
  extra: Control['properties'] = {},
): Control => ({
  ...more,
  properties: {
    30000: [42, ++lastId],
    30001: area,
    30003: type,
    30005: name,
    30010: true,
    30022: false,
    ...extra,
  },
})
const button = (name: string, area: readonly number[], extra = {}): Control =>
  control(Type.button, name, area, { onPress: () => done.push(`press ${name}`) }, extra)

const save = button('Save…', [10, 10, 60, 20])
const below = button('Save', [10, 900, 60, 20], { 30022: true })
const grey = button('Save', [80, 10, 60, 20], { 30010: false })
const quit = button('Quit', [150, 10, 60, 20])
const paper = control(
  Type.edit,
  'Letter',
  [0, 40, 400, 300],
  { text: 'Dear Zoë 漢', selection: [5, 10], onFocus: () => done.push('focus Letter') },
  { 30009: true, 30045: 'Dear Zoë 漢' },
)
const row = control(Type.item, 'Drafts', [0, 350, 400, 20])
const file = control(Type.item, 'Report', [0, 370, 400, 20], {
  onPress: () => done.push('open Report'),
  onSelect: () => done.push('select Report'),
})
const letter = control(Type.window, 'Letter', [0, 0, 400, 400], {
  children: [save, grey, quit, paper, below, row, file],
})

const link = control(Type.link, 'Read more', [510, 110, 80, 20], {}, { 30045: 'https://news.example/more' })
const page = control(
  Type.document,
  'News of today',
  [500, 100, 300, 300],
  { children: [link], text: 'a marked line', selection: [2, 8] },
  { 30045: 'https://news.example/today' },
)
const site = control(Type.window, 'News', [500, 0, 300, 400], { children: [page] })

const stage = new Stage()
const told: string[] = []
const marks: (Point | null)[] = []
let module: ReturnType<typeof createModule>
let heldAtRest = 0

const find = async (...names: string[]): Promise<readonly AccessibilityElement[]> => {
  const types = [QueryType.ExcludeIsOffScreen, ...names.map(() => QueryType.Name)]
  const answer = await module.getInteractiveElements?.(Scope.CurrentWindow, types, ['true', ...names])
  return answer?.data ?? []
}
const press = async (element: AccessibilityElement | undefined) =>
  element && (await module.invokeElement?.(element))?.data

beforeAll(async () => {
  stage.open(BROWSER, 'chrome', site, page)
  stage.open(EDITOR, 'notepad', letter, paper)
  const automation = new UiAutomation(automationOver(stage))
  module = createModule({
    desktop: stage,
    openAutomation: () => automation,
    watch: stage.watch,
    showMarks: (corners) => marks.push(...corners),
  })
  heldAtRest = held
  await module.initializeAccessibilityAPI?.(false)
  await module.addChangeListener?.(ChangeEventType.App, Scope.Desktop, (_, { appName, domain }) =>
    told.push(`${appName} at ${domain}`),
  )
  await module.addChangeListener?.(ChangeEventType.View, Scope.CurrentApp, (_, { name }) => told.push(name))
  await module.addFocusChangeListener?.(({ controlType }) => told.push(controlType))
  await module.addMouseClickListener?.(({ name }) => told.push(`click on ${name}`))
})
afterAll(() => module.clearResources?.())
afterEach(() => expect(held, 'what was taken and not given back').toBe(heldAtRest))

it('presses what somebody names, of what can be seen', async () => {
  const found = await find('save')
  expect(found).toEqual([
    expect.objectContaining({ name: 'Save…', controlType: 'Button', appName: 'notepad', processId: EDITOR }),
  ])
  expect(await press(found[0])).toBe(true)
  expect(done).toEqual(['press Save…'])
})

it('finds the entries of an open menu, and nothing twice', async () => {
  const undo = control(50011, 'Undo', [10, 40, 80, 20], { onPress: () => done.push('press Undo') })
  // Some menus are parts of their window, too.
  stage.openMenu(EDITOR, control(50009, '', [10, 40, 80, 60], { children: [undo, save] }))
  const found = await find('undo', 'save')
  expect(found.map(({ name }) => name)).toEqual(['Save…', 'Undo'])
  expect(await press(found[1])).toBe(true)
  expect(done.at(-1)).toBe('press Undo')
  stage.openMenu(EDITOR, null)
})

it('selects an item of a list as a click does, and opens nothing', async () => {
  const [found] = await find('report')
  expect(await press(found)).toBe(true)
  expect(done.at(-1)).toBe('select Report')
})

it('marks what a name leaves open', async () => {
  await module.highlightElements?.(await find('save', 'quit'), true)
  expect(marks).toEqual([
    { x: 10, y: 10 },
    { x: 150, y: 10 },
  ])
})

it('clicks what knows no press, but never on something that lies above it', async () => {
  const [found] = await find('drafts')
  expect(await press(found)).toBe(true)
  expect(stage.clicks).toEqual(['200,360'])
  const panel = control(Type.window, 'Norvanta', [100, 300, 200, 100])
  stage.open(PANEL, 'Norvanta', panel, panel)
  expect(await press(found)).toBe(false)
  stage.close(PANEL)
  stage.bringForward(EDITOR, paper)
})

it('knows where the keyboard is, and what is selected there', async () => {
  const { data: focused } = (await module.getFocusedElement?.()) ?? {}
  expect(focused).toMatchObject({ name: 'Letter', controlType: 'Edit' })
  expect((await module.getSelectedText?.(Scope.CurrentApp))?.data).toBe('Zoë 漢')
  expect(focused && (await module.getTypeTarget?.(focused))?.data).toEqual(focused)
  expect(focused && (await module.getElementText?.(focused))?.data).toBe('Dear Zoë 漢')
  expect((await module.selectDocumentText?.(Scope.CurrentApp, false))?.data).toBe(true)
  expect(paper.selection).toEqual([0, 10])
  // Taking the focus anew could select the whole text.
  expect(await press(focused ?? undefined)).toBe(true)
  expect(done).not.toContain('focus Letter')
})

it.each([
  ['a field', control(Type.edit, 'Name', [0, 0, 50, 20]), true],
  ['a field that can only be read', control(Type.edit, 'Total', [0, 0, 50, 20], {}, { 30046: true }), false],
  ['a button', button('Send', [0, 0, 50, 20]), false],
  ['a web page', page, false],
  ['a picture of another computer', control(Type.pane, 'Remote', [0, 0, 50, 20]), true],
  ['a pane with fields', control(Type.pane, 'Form', [0, 0, 50, 20], { children: [grey] }), false],
])('knows whether %s takes what is typed', async (_, focused, takes) => {
  stage.focus(focused)
  const { data: element } = (await module.getFocusedElement?.()) ?? {}
  const { data: target } = (element && (await module.getTypeTarget?.(element))) ?? {}
  expect(target ?? null).toEqual(takes ? element : null)
  stage.focus(paper)
})

it('reads the selection of the program that the person has left for the panel', async () => {
  paper.selection = [5, 8]
  await module.getFocusedElement?.()
  const panel = control(Type.edit, 'Command', [100, 300, 200, 100], { text: '', selection: [0, 0] })
  stage.open(PANEL, 'Norvanta', panel, panel)
  await expect.poll(() => told.at(-2)).toBe('Norvanta at undefined')
  expect((await module.getSelectedText?.(Scope.PreviousApp))?.data).toBe('Zoë')
  stage.close(PANEL)
  stage.bringForward(EDITOR, paper)
  await expect.poll(() => told.at(-2)).toBe('notepad at undefined')
})

it('finds and selects texts, from where the caret stands', async () => {
  const line = control(
    Type.edit,
    'Line',
    [0, 0, 100, 20],
    { text: '🎈 red and Red', selection: [0, 0] },
    { 30045: '🎈 red and Red' },
  )
  const secret = control(Type.edit, 'Secret', [0, 20, 100, 20], { text: 'red1' }, { 30019: true })
  const notes = control(Type.window, 'Notes', [0, 0, 200, 200], { children: [line, secret] })
  stage.open(NOTES, 'notes', notes, line)
  expect((await module.getDocumentText?.(Scope.CurrentWindow))?.data).toBe('🎈 red and Red')
  const query = { searchText: 'red' }
  expect((await module.findAllText?.(Scope.CurrentWindow, query))?.data).toEqual([
    { text: 'red' },
    { text: 'Red' },
  ])
  const selected: (readonly number[] | undefined)[] = []
  for (const direction of ['forward', 'forward', 'forward', 'backward'] as const) {
    await module.findAndSelectText?.(Scope.CurrentWindow, query, direction)
    selected.push(line.selection)
  }
  const [first, second] = [
    [3, 6],
    [11, 14],
  ]
  expect(selected).toEqual([first, second, first, second])
  stage.close(NOTES)
  stage.bringForward(EDITOR, paper)
  await expect.poll(() => told.at(-2)).toBe('notepad at undefined')
})

it('reads a window with a thousand controls in a few questions to its program', async () => {
  const keys = Array.from({ length: 1000 }, (_, index) => button(`Key ${index}`, [1000, index % 400, 10, 1]))
  const piano = control(Type.window, 'Piano', [1000, 0, 400, 400], { children: keys })
  stage.open(PIANO, 'piano', piano, piano)
  await expect.poll(async () => (await find('key 999')).length).toBe(1)
  const before = questions
  await find('key 500')
  expect(questions - before).toBeLessThan(10)
  stage.bringForward(EDITOR, paper)
  await expect.poll(async () => (await find('quit')).length).toBe(1)
})

it('follows the person through windows and programs', async () => {
  told.length = 0
  stage.rename(EDITOR, 'Letter 2')
  await expect.poll(() => told).toEqual(['Letter 2'])
  stage.click(20, 20)
  await expect.poll(() => told).toEqual(['Letter 2', 'click on Save…'])
  stage.bringForward(BROWSER, page)
  await expect.poll(() => told.slice(2)).toEqual(['chrome at news.example', 'Document'])
})

it('reads a web page', async () => {
  expect(await find('read more')).toMatchObject([{ controlType: 'Hyperlink', appName: 'chrome' }])
  expect((await module.getElementAtPoint?.(515, 115))?.data).toMatchObject({ domain: 'news.example' })
  // The keyboard is on a link, and the page knows what is selected.
  stage.focus(link)
  expect((await module.getSelectedText?.(Scope.CurrentApp))?.data).toBe('marked')
  const snapshot = (await module.getScreenSnapshot?.(Scope.CurrentApp, 100))?.data
  expect(snapshot?.map(({ depth, controlType, name }) => `${depth} ${controlType} ${name}`)).toEqual([
    '0 Window News',
    '1 Document News of today',
    '2 Hyperlink Read more',
  ])
  expect(snapshot?.[2]).toMatchObject({ isFocused: true, clickablePoint: { x: 550, y: 120 } })
})

it('says so when a program hangs, and still types into it', async () => {
  const [found] = await find('read more')
  stage.silent.add(BROWSER)
  expect(found && (await module.invokeElement?.(found))?.resultType).toBe(ResultType.NoResponse)
  const { data: program } = (await module.getFocusedElement?.()) ?? {}
  expect(program && (await module.getTypeTarget?.(program))?.data).toMatchObject({ appName: 'chrome' })
  stage.silent.clear()
  expect(await find('read more')).toHaveLength(1)
})
