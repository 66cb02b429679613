import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Scope } from '#shared/accessibility'
import { createModule } from './module.ts'
import { automationOver, type Control } from './testing/automation.ts'
import { Stage } from './testing/stage.ts'
import { UiAutomation } from './ui-automation.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

const EDITOR = 100
const [BUTTON, EDIT, PANE] = [50000, 50004, 50033]
const done: string[] = []
let lastId = 0
const control = (type: number, name: string, more: Omit<Partial<Control>, 'properties'> = {}): Control => ({
  ...more,
  properties: { 30000: [42, ++lastId], 30001: [0, 0, 400, 400], 30003: type, 30005: name, 30010: true },
})

const paper = control(EDIT, 'Letter')
const bold = control(BUTTON, 'Bold', {
  onPress: () => done.push('press Bold'),
  onKeyboard: () => stage.focus(bold),
})
const close = control(BUTTON, 'Close', {
  onPress: () => {
    close.isGone = true
  },
})
const picture = control(PANE, 'Picture')
const letter = control(PANE, 'Letter', { children: [paper, bold, close, picture] })

const stage = new Stage()
const module = createModule({
  desktop: stage,
  openAutomation: () => new UiAutomation(automationOver(stage)),
  watch: stage.watch,
  showMarks: () => undefined,
})
const press = async (name: string) => {
  const all = (await module.getInteractiveElements?.(Scope.Desktop, [], []))?.data ?? []
  const places = (await module.getScreenSnapshot?.(Scope.CurrentWindow, 100))?.data ?? []
  const element = [...all, ...places].find((found) => found.name === name)
  return element && (await module.invokeElement?.(element))?.data
}

beforeAll(async () => {
  stage.open(EDITOR, 'notepad', letter, paper)
  await module.initializeAccessibilityAPI?.(false)
  await module.addMouseClickListener?.(({ name }) => done.push(`click on ${name}`))
})
afterAll(() => module.clearResources?.())
beforeEach(() => {
  done.length = 0
  stage.clicks.length = 0
})

test('the keyboard stays in the text while buttons beside it are pressed', async () => {
  expect([await press('Bold'), done, stage.focused]).toEqual([true, ['press Bold'], paper])
})

test('a button that goes with its window was pressed, and nothing behind it gets a click', async () => {
  expect([await press('Close'), stage.clicks]).toEqual([true, []])
})

test('our own clicks are no news, and none is tried where Windows lets none through', async () => {
  expect([await press('Picture'), stage.clicks, done]).toEqual([true, ['200,200'], []])
  stage.click(0, 0)
  expect(done).toHaveLength(1)

  stage.elevated.add(EDITOR)
  expect([await press('Picture'), stage.clicks]).toEqual([false, ['200,200']])
})
