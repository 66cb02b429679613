import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import type { AccessibilityMethod, MethodArguments, MethodResult } from '#main/accessibilityWorker'
import type { KeyboardOperation, KeyboardResult } from '#main/keyboardWorker'
import { startScreen } from '../electron/start/virtual-screen.ts'
import type { ProgramRequest } from './programs.ts'
import { setUpWindows, WindowsProgram } from './wine.ts'

const missing = await setUpWindows()
if (missing) process.stdout.write(`– tests under Windows left out: ${missing}\n`)

describe.skipIf(missing)('Under Windows', () => {
  let display: string
  let eyes: WindowsProgram
  let hands: WindowsProgram
  let programs: WindowsProgram
  let lastId = 0

  const ask = async <Name extends AccessibilityMethod>(method: Name, args: MethodArguments<Name>) => {
    const callbackId = `${++lastId}`
    eyes.tell({ type: 'request', params: { callbackId, method, args } })
    const { data } = await eyes.hear<{ data: { result: MethodResult<Name> } }>({ data: { callbackId } })
    return data.result
  }
  const act = async (operation: KeyboardOperation) => {
    const operationId = `${++lastId}`
    hands.tell({ ...operation, operationId })
    return (await hands.hear<KeyboardResult>({ operationId })).success
  }
  const use = async (method: ProgramRequest['method'], name = '') => {
    const id = ++lastId
    programs.tell({ id, method, name } satisfies ProgramRequest)
    return (await programs.hear<{ result: unknown }>({ id })).result
  }
  const press = (name: string) => ask('tryClickElements', { names: [name], highlightOnConflict: true })
  const focused = () => ask('getActiveElement', {})
  const isDone = expect.objectContaining({ success: true })

  beforeAll(async () => {
    display = (await startScreen()).display
    ;[programs, eyes, hands] = await Promise.all([
      WindowsProgram.start('platform/windows/programs.js', display),
      WindowsProgram.start('main/accessibilityWorker.js', display),
      WindowsProgram.start('main/keyboardWorker.js', display),
    ])
    eyes.tell({ type: 'initialize', params: {} })
    eyes.tell({ type: 'start-input-tracking' })
  })
  afterAll(() => Promise.all([eyes, hands, programs].map((program) => program?.stop())))

  test('a program is opened by its name, and called when it is open already', async () => {
    expect(await use('open', 'notepad')).toBe('notepad')
    await expect.poll(focused).toMatchObject({ appName: 'notepad', controlType: 'Edit' })
    const editor = await focused()
    expect(await use('listOpenApps')).toEqual([{ id: 'notepad', processName: 'notepad' }])
    expect(await use('open', 'notepad')).toBe('notepad')
    expect(await focused()).toEqual(editor)
  })

  test('texts and keys arrive, whatever characters they are', async () => {
    const text = 'Hello, „Wörld“ – 漢字 😀\nx²'
    expect(await act({ type: 'type-text', text })).toBe(true)
    expect(await act({ type: 'press-keys', keys: ['shift', 'b'], holdTimeMs: 0, isLatch: false })).toBe(true)
    await expect.poll(() => ask('getDocumentContent', {})).toBe(`${text}B`)
    expect(await act({ type: 'press-keys', keys: ['shift', 'left'], holdTimeMs: 0, isLatch: false })).toBe(
      true,
    )
    await expect.poll(() => ask('getDocumentSelectedText', {})).toBe('B')
  })

  test('a menu and its entry are pressed by their names, and the selection is read', async () => {
    expect(await press('edit')).toEqual(isDone)
    expect(await press('select all')).toEqual(isDone)
    await expect.poll(() => ask('getDocumentSelectedText', {})).toMatch(/^Hello.*B$/s)
  })

  test('two controls of one name get numbers, and the number chooses', async () => {
    const dialog = await WindowsProgram.start('platform/windows/dialog.js', display)
    await expect.poll(focused).toMatchObject({ appName: 'node' })
    expect(await press('bold')).toEqual({ count: 2, success: false })
    await eyes.hear({ data: { type: 'marks', params: { corners: [{}, {}] } } })
    expect(await press('2')).toEqual(isDone)
    const states = async () =>
      (await ask('getScreenSnapshot', { maxNodes: 10 }))
        ?.filter(({ name }) => name === 'Bold')
        .map(({ state }) => state)
    await expect.poll(states).toEqual(['', 'checked'])
    await dialog.stop()
  })

  test('a click is pressed where the pointer is, and heard', async () => {
    expect(await use('open', 'notepad')).toBe('notepad')
    for (const at of [-10_000, 200]) await act({ type: 'move-mouse', x: at, y: at })
    await act({ type: 'click-mouse', button: 'left' })
    const element = { appName: 'notepad', controlType: 'Edit' }
    await eyes.hear({ data: { type: 'mouse-click', params: { element } } })
  })

  test('a program is closed by its name, and its question is answered', async () => {
    await use('close', 'notepad')
    expect(await press('no')).toEqual(isDone)
    await expect.poll(() => use('listOpenApps')).toEqual([])
  })
})
