import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { GlobalInputHook } from '#main/control/shortcuts'
import { FakeClock, forgetListeners, invokeFromPage, sendFromPage } from '#main/shell/testing'
import { DictationTyping } from '#main/speech/typing'
import type { AccessibilityElement } from '#shared/accessibility'
import { publish, subscribe } from '#shared/events/main'
import { defaultLocalAppSettings, type LocalAppSettings } from '#shared/settings'
import type { HoldDictationProgress, HoldDictationSegment } from '#shared/speech'
import { HoldToDictate } from './index.ts'

const ALT = 56
const TAB = 15
const F24 = 107

const elementOf = (appName: string, processId: number, id: number): AccessibilityElement => ({
  appName,
  processId,
  runtimeIds: [id],
  name: 'Text',
  controlType: 'Edit',
})
const letter = elementOf('Letter', 7, 1)
const subject = elementOf('Letter', 7, 2)
const chat = elementOf('Chat', 8, 3)
const ownPanel = elementOf('Norvanta', 9, 4)

let clock: FakeClock
let keys: EventEmitter & { start(): void; stop(): void }
let told: [channel: string, payload?: unknown][]
let arrived: string[]
let pressed: string[]
let ownKeysDown: string[]
let focused: AccessibilityElement | null
let transcriber: ConstructorParameters<typeof HoldToDictate>[0]['transcriber']
let rewritten: string
let dictation: HoldToDictate
let isTrusted: boolean
let windows: { mainWindow: null; panelWindow: BrowserWindow | null }
const panel = {
  isDestroyed: () => false,
  webContents: { send: (channel: string, payload?: unknown) => void told.push([channel, payload]) },
} as unknown as BrowserWindow

subscribe('accessibilityMethodRequest', ({ method, args, callbackId }) => {
  if (method === 'setFocusOnElement') focused = args.element as AccessibilityElement
  if (method === 'canType' && args.norvantaFocus === 'recover') focused = letter
  const result = method === 'getElementText' ? 'Dear Ada,' : focused
  publish('accessibilityMethodResponse', { callbackId, success: true, result })
})

let mayBegin: boolean

const build = (platform: NodeJS.Platform = 'win32', settings: Partial<LocalAppSettings> = {}) => {
  forgetListeners()
  keys.removeAllListeners()
  told = []
  windows = { mainWindow: null, panelWindow: panel }
  const type = async (text: string) => arrived.push(`${focused?.appName} ${focused?.runtimeIds}:${text}`) > 0
  const outputs = {
    pressKeysAsync: async (names: readonly string[]) => pressed.push(...names) > 0,
    keepInPanel: (text: string) => void arrived.push(`kept:${text}`),
    typeIfFocused: (_text: string, act: (typeHere: typeof type) => Promise<boolean>) => act(type),
    typeDictation: async () => false,
    abortTyping: () => undefined,
    typingSignal: new AbortController().signal,
  }
  dictation = new HoldToDictate({
    windows,
    outputs,
    typing: new DictationTyping(outputs, () => 'en-us', clock),
    keyWatch: new GlobalInputHook(() => keys),
    ownKeysDown: () => ownKeysDown,
    shortcuts: { onShortcutTriggered: () => () => undefined },
    platform,
    systemPreferences: { isTrustedAccessibilityClient: () => isTrusted },
    transcriber,
    mayBegin: () => mayBegin,
    model: {
      getEndpoint: async () => ({ host: '127.0.0.1', port: 1, apiKey: '' }),
      getSlotContextSize: () => 4096,
      generate: async () => rewritten,
    },
    clock,
  })
  dictation.initializeListeners({ ...defaultLocalAppSettings, ...settings })
}

beforeEach(() => {
  clock = new FakeClock()
  keys = Object.assign(new EventEmitter(), { start: () => undefined, stop: () => undefined })
  arrived = []
  pressed = []
  ownKeysDown = []
  focused = letter
  transcriber = { isReady: false, prewarmServer: () => undefined, transcribeDictation: async () => '' }
  rewritten = ''
  isTrusted = true
  mayBegin = true
  vi.spyOn(console, 'info').mockReturnValue()
  build()
})

const down = (keycode: number) => keys.emit('keydown', { keycode })
const up = (keycode: number) => keys.emit('keyup', { keycode })
const settle = async () => {
  for (let turn = 0; turn < 20; turn++) await new Promise(setImmediate)
}
/** Holds the keys until a dictation has begun; gives its id. */
const hold = async () => {
  down(ALT)
  await clock.pass(1500)
  await settle()
  const [, start] = told.findLast(([channel]) => channel === 'hold-dictation-start') ?? []
  return (start as { readonly sessionId: string } | undefined)?.sessionId ?? ''
}
const say = async (id: string, segment: HoldDictationSegment) => {
  sendFromPage('hold-dictation-segment', [id, segment], undefined, panel.webContents)
  await settle()
}
const progress = (id: string) =>
  told
    .filter(([channel]) => channel === 'hold-dictation-progress')
    .map(([, payload]) => payload as HoldDictationProgress)
    .filter(({ sessionId }) => sessionId === id)

test('what is said while the keys are held stands in the program that had the focus', async () => {
  const id = await hold()
  expect(pressed, 'or the program would open its menu').toEqual(['f24'])
  down(F24)
  await say(id, { text: 'see you', isFinal: false })
  await say('another', { text: 'not this', isFinal: true })
  sendFromPage('hold-dictation-segment', [id, { text: 'nor this', isFinal: true }])
  focused = ownPanel
  up(ALT)
  await say(id, { text: 'tomorrow', isFinal: true })
  expect(arrived).toEqual(['Letter 1: see you tomorrow'])
  expect(told.map(([channel]) => channel).slice(1, 5)).toEqual([
    'hold-dictation-arm',
    'hold-dictation-start',
    'hold-dictation-stop',
    'hold-dictation-progress',
  ])
  expect(progress(id).map(({ phase }) => phase)).toEqual(['transcribing', 'typing', 'done'])
  expect(progress(id).at(-1)).toMatchObject({ text: 'see you tomorrow', timings: { words: 3 } })
})

test('keys that Norvanta holds for somebody dictate nothing, until they are up and held by hand', async () => {
  ownKeysDown = ['LeftAlt']
  expect(await hold()).toBe('')
  up(ALT)
  ownKeysDown = ['mouse_left']
  expect(await hold()).not.toBe('')
})

test('while nothing may be typed the panel closes the microphone again', async () => {
  mayBegin = false
  expect(await hold()).toBe('')
  up(ALT)
  expect(told.map(([channel]) => channel).slice(1)).toEqual(['hold-dictation-arm', 'hold-dictation-disarm'])
})

test.each([
  ['another field of the program', subject, false, 'Letter 1'],
  ['another program', chat, false, 'Chat 3'],
  ['the panel, by hand', ownPanel, true, 'Norvanta 4'],
])('the focus that went to %s', async (_name, place, isByHand, expected) => {
  const id = await hold()
  if (isByHand) keys.emit('mousedown')
  focused = place
  up(ALT)
  await say(id, { text: 'hello', isFinal: true })
  await clock.pass(60)
  await settle()
  expect(arrived).toEqual([`${expected}: hello`])
})

test('the next dictation may begin while the last one becomes text, and nothing is typed into held keys', async () => {
  const first = await hold()
  up(ALT)
  const second = await hold()
  expect(second).not.toBe(first)
  await say(first, { text: 'one', isFinal: true })
  await clock.pass(1000)
  expect(arrived).toEqual([])
  up(ALT)
  await say(second, { text: 'two', isFinal: true })
  await clock.pass(50)
  await settle()
  expect(arrived).toEqual(['Letter 1: one', 'Letter 1: two'])
})

describe('after the release', () => {
  test('nobody waits for a panel that is gone, but for one that is still writing', async () => {
    const id = await hold()
    await say(id, { text: 'hello', isFinal: false })
    up(ALT)
    for (let second = 0; second < 8; second++) {
      await clock.pass(1000)
      sendFromPage('hold-dictation-underway', [id], undefined, panel.webContents)
    }
    expect(arrived).toEqual([])
    await clock.pass(5000)
    await settle()
    expect(arrived, 'what came is worth something').toEqual(['Letter 1: hello'])
    expect(progress(id).at(-1)).toMatchObject({ phase: 'done', isIncomplete: true })
  })

  test('a text that comes half a minute late is kept', async () => {
    const id = await hold()
    up(ALT)
    for (let wait = 0; wait < 10; wait++) {
      await clock.pass(3000)
      sendFromPage('hold-dictation-underway', [id], undefined, panel.webContents)
    }
    await say(id, { text: 'hello', isFinal: true })
    expect(arrived).toEqual(['kept: hello'])
  })

  test.each([
    [
      'the panel can’t dictate',
      (id: string) => sendFromPage('hold-dictation-unavailable', [id], undefined, panel.webContents),
    ],
    ['somebody signs out', () => dictation.endSession()],
  ])('nothing is typed when %s', async (_name, end) => {
    const id = await hold()
    await say(id, { text: 'secret', isFinal: false })
    up(ALT)
    end(id)
    await settle()
    await say(id, { text: 'more', isFinal: true })
    expect(arrived).toEqual([])
    expect(progress(id).at(-1)).toEqual({ sessionId: id, phase: 'done' })
  })
})

test('Whisper writes the sound down once it is ready, and people learn of what it couldn’t', async () => {
  const sounds: number[] = []
  let isReady = false
  transcriber = {
    get isReady() {
      return isReady
    },
    prewarmServer: vi.fn(),
    async transcribeDictation(audio) {
      sounds.push(audio.length)
      if (audio.length === 2) throw new Error('The server has ended')
      return audio.length === 1 ? 'one' : 'three'
    },
  }
  build()
  vi.spyOn(console, 'error').mockReturnValue()
  const capabilities = { whisper: true, aiRewrite: false }
  sendFromPage('hold-dictation-capabilities', [capabilities], undefined, panel.webContents)
  await hold()
  expect(transcriber.prewarmServer).toHaveBeenCalled()
  expect(told.at(-1)).toMatchObject(['hold-dictation-start', { form: 'text' }])
  up(ALT)
  await clock.pass(5000)

  isReady = true
  const id = await hold()
  expect(told.at(-1)).toMatchObject(['hold-dictation-start', { form: 'audio' }])
  for (const length of [1, 2]) await say(id, { audio: new Float32Array(length), isFinal: false })
  up(ALT)
  await say(id, { audio: new Float32Array(3), isFinal: true })
  expect([sounds, arrived]).toEqual([[1, 2, 3], ['Letter 1: one three']])
  expect(progress(id).at(-1)).toMatchObject({ phase: 'done', isIncomplete: true })
})

test('the next dictation begins although the last one is still being typed', async () => {
  down(ALT)
  for (const tell of [down, up]) tell(0)
  await clock.pass(1500)
  expect(told.at(-1)?.[0]).toBe('hold-dictation-start')
})

test('after a sign-out no server starts for keys that are held', async () => {
  transcriber = { ...transcriber, prewarmServer: vi.fn() }
  build()
  const capabilities = { whisper: true, aiRewrite: false }
  sendFromPage('hold-dictation-capabilities', [capabilities], undefined, panel.webContents)
  windows.panelWindow = null
  await hold()
  expect(transcriber.prewarmServer).not.toHaveBeenCalled()
})

test('a long dictation is rewritten once', async () => {
  build('win32', { dictationAiRewrite: true })
  const capabilities = { whisper: false, aiRewrite: true }
  sendFromPage('hold-dictation-capabilities', [capabilities], undefined, panel.webContents)
  const said = 'um please send me the new report before the meeting begins '.repeat(4)
  rewritten = said.replaceAll('um please', 'Please').trim()
  const id = await hold()
  up(ALT)
  await say(id, { text: said, isFinal: true })
  expect(arrived).toEqual([`Letter 1: ${rewritten}`])
  expect(progress(id).map(({ phase }) => phase)).toEqual(['transcribing', 'rewriting', 'typing', 'done'])
  expect(progress(id).at(-1)?.timings?.rewritten).toBe(true)
})

test('keys that lie under a book stop listening by themselves', async () => {
  const id = await hold()
  await clock.pass(100_000)
  await say(id, { text: 'hello', isFinal: false })
  await clock.pass(179_999)
  expect(told.at(-1)?.[0]).not.toBe('hold-dictation-stop')
  await clock.pass(1)
  expect(told).toContainEqual(['hold-dictation-stop', id])
})

describe('people can tell whether the keys work', () => {
  const status = () => invokeFromPage('hold-dictation-status', [])
  const choose = (holdToDictate: Partial<LocalAppSettings['holdToDictate']>) =>
    dictation.applySettings({
      ...defaultLocalAppSettings,
      holdToDictate: { ...defaultLocalAppSettings.holdToDictate, ...holdToDictate },
    })

  test('a hold survives other settings, and ends with those of its keys', async () => {
    expect(await status()).toEqual({ active: true })
    const id = await hold()
    choose({})
    expect(told.at(-1)?.[0]).toBe('hold-dictation-start')
    choose({ enabled: false })
    await say(id, { text: 'hello', isFinal: true })
    expect(arrived).toEqual(['Letter 1: hello'])
    expect(await status()).toEqual({ active: false, reason: 'disabled' })
    expect(told).toContainEqual(['hold-dictation-status-changed', { active: false, reason: 'disabled' }])
    up(ALT)
    told = []
    expect(await hold()).toBe('')
  })

  test('macOS has to allow it, and that is noticed', async () => {
    vi.spyOn(console, 'warn').mockReturnValue()
    isTrusted = false
    build('darwin')
    expect(await status()).toEqual({ active: false, reason: 'permission' })
    isTrusted = true
    await clock.pass(5000)
    expect(await status()).toEqual({ active: true })
    await hold()
    expect(pressed, 'Its keys open no menu').toEqual([])
  })

  test('a hook that doesn’t start is tried again with the next change', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    keys.start = () => {
      throw new Error('No screen')
    }
    build()
    expect(await status()).toEqual({ active: false, reason: 'unavailable' })
    keys.start = () => undefined
    choose({})
    expect(await status()).toEqual({ active: true })
  })
})

test('Alt and Tab together dictate nothing', async () => {
  down(ALT)
  await clock.pass(400)
  down(TAB)
  await clock.pass(5000)
  expect(told.map(([channel]) => channel)).toEqual([
    'hold-dictation-status-changed',
    'hold-dictation-arm',
    'hold-dictation-disarm',
  ])
})
