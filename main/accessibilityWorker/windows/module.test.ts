import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import { type AccessibilityElement, QueryType, Scope } from '#shared/accessibility'
import { createModule } from './module.ts'
import { automationOver, type Control, held, questions } from './testing/automation.ts'
import { Stage } from './testing/stage.ts'
import { UiAutomation } from './ui-automation.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

const [EDITOR, BROWSER, PIANO] = [100, 200, 300]
const Type = {
  button: 50000,
  edit: 50004,
  link: 50005,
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
const paper = control(Type.edit, 'Letter', [0, 40, 400, 300])
const letter = control(Type.window, 'Letter', [0, 0, 400, 400], { children: [save, paper] })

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
const module = createModule({
  desktop: stage,
  openAutomation: () => automation,
  watch: stage.watch,
  showMarks: () => undefined,
})
let automation: UiAutomation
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
  automation = new UiAutomation(automationOver(stage))
  heldAtRest = held
  await module.initializeAccessibilityAPI?.(false)
})
afterAll(() => module.clearResources?.())
afterEach(() => expect(held, 'what was taken and not given back').toBe(heldAtRest))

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

it.each([
  ['a picture of another computer', control(Type.pane, 'Remote', [0, 0, 50, 20]), true],
  ['a pane with fields', control(Type.pane, 'Form', [0, 0, 50, 20], { children: [save] }), false],
])('knows whether %s takes what is typed', async (_, focused, takes) => {
  stage.focus(focused)
  const { data: element } = (await module.getFocusedElement?.()) ?? {}
  const { data: target } = (element && (await module.getTypeTarget?.(element))) ?? {}
  expect(target ?? null).toEqual(takes ? element : null)
  stage.focus(paper)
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
  await expect.poll(async () => (await find('save')).length).toBe(1)
})

it('reads what a web page has selected while the keyboard is on one of its links', async () => {
  stage.bringForward(BROWSER, link)
  expect((await module.getSelectedText?.(Scope.CurrentApp))?.data).toBe('marked')
})
