import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { QueryType, ResultType, Scope } from '#shared/accessibility'
import { createModule } from './module.ts'
import { automationOver, type Control, questions } from './testing/automation.ts'
import { Stage } from './testing/stage.ts'
import { UiAutomation } from './ui-automation.ts'

vi.mock('../../node/com/values.ts', (original) =>
  process.platform === 'win32' ? original() : import('#main/node/com/testing'),
)

const [EDITOR, BROWSER] = [100, 200]
const WAIT_MS = 1000
const button = (id: number, name: string, children: readonly Control[] = []): Control => ({
  properties: { 30000: [42, id], 30001: [0, 0, 400, 400], 30003: 50000, 30005: name, 30010: true },
  children,
})
const letter = button(1, 'Letter')
const search = button(2, 'Search')
const site = button(3, 'News', [search])

const { now } = performance
let passedMs = 0
const stage = new Stage()
const automation = automationOver(stage)
const module = createModule({
  desktop: stage,
  openAutomation: () => new UiAutomation(automation),
  watch: stage.watch,
  showMarks: () => undefined,
})
const focused: string[] = []
const find = (name: string) => module.getInteractiveElements?.(Scope.CurrentWindow, [QueryType.Name], [name])

beforeAll(async () => {
  vi.spyOn(performance, 'now').mockImplementation(() => now.call(performance) + passedMs)
  stage.silent.has = (window) => {
    const isSilent = Set.prototype.has.call(stage.silent, window)
    if (isSilent) passedMs += WAIT_MS
    return isSilent
  }
  stage.open(EDITOR, 'notepad', letter, letter)
  stage.open(BROWSER, 'chrome', site, site)
  await module.initializeAccessibilityAPI?.(false)
  await module.addFocusChangeListener?.(({ name }) => focused.push(name))
})
afterAll(async () => {
  await module.clearResources?.()
  vi.restoreAllMocks()
})

test('a program that hangs is left alone for a while, and then asked for its news', async () => {
  stage.silent.add(BROWSER)
  expect((await find('news'))?.resultType).toBe(ResultType.NoResponse)
  const before = questions
  stage.silent.clear()
  stage.focus(search)
  expect((await find('search'))?.resultType).toBe(ResultType.NoResponse)
  expect([questions, focused]).toEqual([before, []])

  passedMs += 2000
  await expect.poll(() => focused).toEqual(['Search'])
  expect((await find('search'))?.data).toHaveLength(1)
})
