import { afterEach, beforeEach, expect, it, test, vi } from 'vitest'
import { forgetListeners, invokeFromPage } from '#main/shell/testing'
import type { AiHistorySession } from '#shared/ai-history'
import { condenseEvents, type RecordedKey, type RecordedStep } from '#shared/recorder'
import { RecorderChannel } from './recorder-channel.ts'
import { findTerminalPasswords } from './terminal-passwords.ts'
import { Desk, element } from './testing.ts'
import { insertedText } from './written-text.ts'

const name = element('Name')
const code = element('', 'Edit', { isPassword: true })
const buy = element('Buy', 'Button')

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
/** Everything that is left of a recording. */
const collect = async (desk: Desk) => {
  const collecting = desk.recorder.collectAndStop()
  await pass(10_000)
  return (await collecting)?.events ?? []
}
const titlesOf = async (desk: Desk) => condenseEvents(await collect(desk)).map(({ title }) => title)

it('keeps a task that is done by hand', async () => {
  const desk = new Desk([name, buy, element('Buy', 'Text', { depth: 2 })])
  desk.recorder.start()
  desk.click(name)
  desk.focus(name)
  await pass(500)
  desk.write('ada')
  await pass(500)
  // The text inside the button is what lies under the pointer.
  desk.click(element('Buy', 'Text', { depth: 2 }))
  await pass(100)
  desk.turnWheel(1)
  desk.turnWheel(1)
  expect(await titlesOf(desk)).toEqual([
    'Opened Shop',
    'Clicked "Name" edit',
    'Typed "ada" into "Name" edit',
    'Clicked "Buy" button',
    'Scrolled down',
  ])
})

it('tells what was chosen in a list, and not what stands under it', async () => {
  const city = element('City', 'ComboBox', { value: 'Berlin' })
  const desk = new Desk([city, name])
  desk.recorder.start()
  for (const value of ['Paris', 'Paris']) {
    desk.click(city)
    await pass(500)
    desk.screen = [{ ...city, value }, name]
    desk.click(name)
    await pass(500)
  }
  expect(await titlesOf(desk)).toEqual([
    'Opened Shop',
    'Clicked "City" combobox',
    'Clicked "Paris" listitem',
    'Clicked "City" combobox',
    'Clicked "Name" edit',
  ])
})

it('makes the same steps of a task that is done by voice, and records nothing twice', async () => {
  const desk = new Desk([name, buy])
  desk.recorder.start()
  desk.pressByName(name)
  // Some programs take a real click only.
  desk.click(name)
  desk.focus(name)
  await pass(500)
  await desk.act({ type: 'text', text: 'ada', field: name }, ['a', 'd', 'a'])
  await desk.act({ type: 'keys', keys: ['enter'] }, ['Enter'])
  await pass(500)
  await desk.act({ type: 'text', text: 'It was kept in the panel', field: name }, [], false)
  desk.assistantActs(['a', 'b'])
  await pass(500)
  await desk.act({ type: 'keys', keys: ['ctrl', 's'] }, ['s'])
  await pass(500)
  desk.pressByName(buy)
  expect(await titlesOf(desk)).toEqual([
    'Opened Shop',
    'Clicked "Name" edit',
    'Typed "ada" into "Name" edit',
    'Pressed Enter',
    'Pressed Ctrl+S',
    'Clicked "Buy" button',
  ])
})

test.each([
  ['', 'Zürich', 6, 'Zürich'],
  ['Dear ', 'Dear Zoë', 3, 'Zoë'],
  ['ada@', 'ada@example.com', 11, 'example.com'],
  ['Paris', 'Prague', 6, 'Prague'],
  ['Paris', 'Tunis', 5, 'Tunis'],
  ['a, c', 'a, b, c', 3, 'b, '],
  ['', '你好', 6, '你好'],
  ['你', '你好', 4, '好'],
])('tells what was written when “%s” became “%s”', (before, after, keys, written) => {
  expect(insertedText(before, after, keys)).toBe(written)
})

it('keeps what stands in the field where the keys have other letters', async () => {
  const desk = new Desk([name, buy])
  desk.recorder.start()
  desk.click(name)
  desk.focus(name)
  await pass(500)
  desk.write('aby')
  desk.press('Backspace')
  desk.press('e', { ctrlKey: true, altKey: true })
  desk.written = 'ab€'
  await pass(500)
  desk.press('Enter')
  desk.written = null
  expect(await titlesOf(desk)).toEqual([
    'Opened Shop',
    'Clicked "Name" edit',
    'Typed "ab€" into "Name" edit',
    'Pressed Enter',
  ])
})

it('reads it also where somebody writes before the field was seen, and when they come back to it', async () => {
  const note = element('Note')
  const desk = new Desk([name, note])
  desk.recorder.start()
  desk.focus(name)
  const write = () => {
    desk.write('ay')
    desk.press('ß')
  }
  desk.press('Tab')
  write()
  desk.written = 'azß'
  desk.focus(note)
  await pass(500)
  desk.screen = [name, { ...note, value: 'azß' }]
  desk.press('Tab')
  desk.focus(name)
  await pass(500)
  desk.press('Tab')
  desk.focus(note)
  await pass(500)
  write()
  desk.written = 'azßazß'
  await pass(500)
  const titles = await titlesOf(desk)
  expect(titles.filter((title) => title.startsWith('Typed'))).toEqual([
    'Typed "azß" into "Note" edit',
    'Typed "azß" into "Note" edit',
  ])
})

test.each<[string, (desk: Desk) => unknown]>([
  [
    'typed before anybody tells that the focus has moved',
    async (desk) => {
      desk.press('Tab')
      desk.beforeAnswer = () => pass(1000)
      desk.write('secabcdem')
      desk.focus(code)
    },
  ],
  [
    'typed by a password manager, which is gone before anybody can look',
    (desk) => {
      desk.press('Tab')
      desk.write('secabcdem')
      desk.press('Enter')
      desk.screen = [buy]
      desk.focus(buy)
    },
  ],
  [
    'typed in a field that moves the focus by itself',
    (desk) => {
      desk.press('Tab')
      desk.write('secabcdem')
      desk.focus(code)
    },
  ],
  [
    'typed after a click, when the focus is never told',
    async (desk) => {
      desk.focused = element('Kennwort')
      desk.click(element('Kennwort'))
      await pass(100)
      desk.write('secabcdem')
    },
  ],
  ['dictated', (desk) => desk.act({ type: 'text', text: 'secabcdem', field: code }, [...'secabcdem'])],
  [
    'dictated, when nobody can tell where',
    (desk) => {
      desk.press('Tab')
      desk.focused = null
      return desk.act({ type: 'text', text: 'secabcdem', field: undefined })
    },
  ],
  [
    'spelled',
    async (desk) => {
      desk.pressByName(code)
      desk.focus(code)
      for (const key of 'secabcdem') await desk.act({ type: 'keys', keys: [key] }, [key])
    },
  ],
  [
    'typed with signs that need the right Alt key',
    (desk) => {
      desk.press('Tab')
      desk.focus(code)
      for (const key of 'secabcdem') desk.press(key, { altKey: true, ctrlKey: true })
    },
  ],
  [
    'typed while the program answers nothing',
    (desk) => {
      desk.press('Tab')
      desk.beforeAnswer = () => new Promise(() => undefined)
      desk.focus(element('', 'Edit', { runtimeIds: [9] }))
      desk.write('secabcdem')
    },
  ],
])('keeps no password that is %s', async (_, enter) => {
  const desk = new Desk([name, code, element('Kennwort')])
  desk.recorder.start()
  desk.focus(name)
  desk.write('ada')
  await pass(1000)
  await enter(desk)
  const events = await collect(desk)
  const typed = events
    .map((event) => ('char' in event ? event.char : 'text' in event ? event.text : ''))
    .join('')
  expect(typed).toBe('ada')
  const steps = condenseEvents(events).map(({ title }) => title)
  expect(steps.join()).toMatch(/Typed "ada" into "Name" edit.*Typed a password.*\(not recorded\)/)
})

test.each([
  ['sudo apt update', 'geheim', 'ls'],
  ['cat x | ssh ada@example.com', 'geheim', 'gehiem', 'ls'],
  ['sudo ls', 'sudo cat x'],
  ['echo sudoku', 'ls'],
])('keeps no password that a terminal asks for after “%s”', (...lines) => {
  const element = { appName: 'XTerm', controlType: 'Window' }
  const events = lines.flatMap((line): RecordedKey[] => [
    ...[...line].map((char): RecordedKey => ({ type: 'key', char, element, epochMs: 0 })),
    { type: 'key', keyName: 'Enter', element, epochMs: 0 },
  ])
  const found = findTerminalPasswords(events).map((event) => 'char' in event && event.char)
  expect(found.join('')).toBe(lines.filter((line) => line.startsWith('geh')).join(''))
})

it('records nothing that is done in windows of Norvanta, nor its own shortcuts', async () => {
  const panel = element('Message', 'Edit', { appName: 'Norvanta' })
  const desk = new Desk([name])
  desk.recorder.start()
  desk.click(panel)
  desk.openApp('Norvanta')
  desk.isNorvantaInFront = true
  desk.focus(panel)
  desk.write('abc')
  desk.turnWheel(-1)
  desk.pressByName(panel)
  await desk.act({ type: 'text', text: 'a goal', field: panel })
  await pass(1000)
  desk.isNorvantaInFront = false
  desk.useShortcut('e')
  expect(await titlesOf(desk)).toEqual([])
})

it('starts once, tells how it is at most twice a second, and ends without a start', async () => {
  const desk = new Desk()
  const { recordingId } = desk.recorder.start(' Order tea ')
  expect(desk.recorder.start('Something else').recordingId).toBe(recordingId)
  await pass(500)
  for (let key = 0; key < 5; key++) desk.press('Enter')
  expect(desk.told.map(({ isRecording, stepCount }) => [isRecording, stepCount])).toEqual([
    [true, 0],
    [true, 1],
  ])
  expect(desk.recorder.getStatus().stepCount).toBe(5)
  desk.recorder.stopCapture()
  desk.press('Enter')
  expect(desk.recorder.getStatus()).toMatchObject({ isRecording: false, recordingId, stepCount: 0 })
  expect(await collect(desk)).toHaveLength(5)
  expect(desk.recorder.getStatus()).toEqual({ isRecording: false, stepCount: 0, inputCaptureActive: false })
  expect(await desk.recorder.collectAndStop()).toBeNull()
})

it('goes on without keys and clicks where the system doesn’t allow them', async () => {
  const desk = new Desk([name], 'darwin')
  desk.isTrusted = false
  expect(desk.recorder.start()).toMatchObject({ isRecording: true, inputCaptureActive: false })
  desk.press('Enter')
  desk.openApp('Notes')
  desk.recorder.cancel()
  desk.isTrusted = true
  expect(desk.recorder.start()).toMatchObject({ inputCaptureActive: true })
  desk.openApp('Notes')
  desk.press('s', { metaKey: true })
  expect(await titlesOf(desk)).toEqual(['Opened Notes', 'Pressed Win+S'])
})

const serve = (desk: Desk, keep: (session: AiHistorySession) => void) => {
  forgetListeners()
  new RecorderChannel({
    recorder: desk.recorder,
    history: {
      getCurrentUserId: () => 'ada',
      upsertSession: async (session) => {
        keep(session)
        return []
      },
    },
    platform: 'win32',
    appVersion: '4',
  }).initializeListeners()
}
const stop = async (
  ...[narration = [], goal]: [narration?: Parameters<typeof saidAt>[0][], goal?: string]
) => {
  const stopping = invokeFromPage('recorder-stop', ['', narration.map(saidAt), goal])
  await pass(10_000)
  return stopping
}
const saidAt = ([text, epochMs]: readonly [string, number]) => ({
  text,
  startEpochMs: epochMs,
  endEpochMs: epochMs,
})

it('keeps a recording as a session, and nothing of one in which nothing was done', async () => {
  const desk = new Desk([name, code])
  const sessions: AiHistorySession[] = []
  serve(desk, (session) => sessions.push(session))
  expect(await stop()).toBeNull()
  await invokeFromPage('recorder-start', [])
  expect(await stop()).toBeNull()

  const { recordingId } = await invokeFromPage('recorder-start', [])
  desk.press('Enter')
  const saved = Date.now()
  await pass(30_000)
  desk.pressByName(code)
  await pass(5000)
  await desk.act({ type: 'text', text: 'secret', field: code })
  const typed = Date.now()
  const answer = await stop([
    ['This saves it', saved],
    ['secret', typed - 3000],
  ])
  const [session] = sessions
  expect(answer).toEqual({ sessionId: session?.id, stepCount: 4 })
  expect(session).toMatchObject({
    title: 'Pressed Enter',
    source: 'workflow',
    isComplete: true,
    metadata: { requestId: recordingId, workflowGoal: 'Pressed Enter', userId: 'ada' },
  })
  const steps = session?.metadata.workflowSteps as readonly RecordedStep[]
  expect(steps.map(({ thinking }) => thinking)).toEqual(['This saves it', undefined, undefined, undefined])
  expect(JSON.stringify(session)).not.toContain('secret')
})

it('keeps nothing of a password that is said while it is typed', async () => {
  const password = element('Passwort', 'Edit', { isPassword: true })
  const desk = new Desk([name, password])
  const sessions: AiHistorySession[] = []
  serve(desk, (session) => sessions.push(session))
  await invokeFromPage('recorder-start', [])
  desk.focus(password)
  const began = Date.now()
  await pass(2000)
  desk.write('abc')
  await pass(2000)
  await stop([
    ['first a, then b and c', began + 1000],
    ['Now I am in', began + 3000],
  ])
  expect(JSON.stringify(sessions)).not.toContain('first a')
  expect(JSON.stringify(sessions)).toContain('Now I am in')
})

it('says when a recording can’t be kept, and the next one works', async () => {
  const desk = new Desk()
  let isFull = true
  serve(desk, () => {
    if (isFull) throw new Error('The disk is full')
  })
  for (const answer of [null, { stepCount: 1 }]) {
    await invokeFromPage('recorder-start', [])
    desk.press('Enter')
    const stopped = await stop([], 'Order tea')
    if (answer) expect(stopped).toMatchObject(answer)
    else expect(stopped).toBeNull()
    isFull = false
  }
})

it('follows an hour of work, and keeps its first 200 steps', async () => {
  const desk = new Desk([name])
  const sessions: AiHistorySession[] = []
  serve(desk, (session) => sessions.push(session))
  await invokeFromPage('recorder-start', [])
  for (let minute = 0; minute < 60; minute++) {
    for (let key = 0; key < 300; key++) desk.press('Enter')
    desk.click(name)
    await pass(60_000)
  }
  expect(desk.recorder.getStatus().stepCount).toBe(200)
  expect(await stop([], 'Much')).toMatchObject({ stepCount: 200 })
  expect(sessions).toMatchObject([{ title: 'Much', metadata: { isCut: true } }])
})
