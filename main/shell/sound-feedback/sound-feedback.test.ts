import { EventEmitter } from 'node:events'
import type { BrowserWindow, WebContents } from 'electron'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { sendFromPage } from '#main/shell/testing'
import { publish } from '#shared/events/main'
import { defaultLocalAppSettings } from '#shared/settings'
import type { SoundCueEvent } from '#shared/sounds'
import { SoundFeedback } from './index.ts'
import type { OutputResult, WorkflowReport } from './sources.ts'

type Notice = 'sound-player-ready' | 'sound-player-stopped' | 'sound-hold-ready' | 'sound-text-captured'

class FakeWindow {
  destroyed = false
  sent: [string, unknown][] = []
  readonly webContents = Object.assign(new EventEmitter(), {
    send: (channel: string, payload: unknown) => void this.sent.push([channel, payload]),
  })
  isDestroyed = () => this.destroyed
  /** The cues that arrived since the last look. */
  cues = () => {
    const cues = this.sent.filter(([channel]) => channel === 'sound-cue')
    this.sent = []
    return cues.map(([, event]) => (event as SoundCueEvent).cue)
  }
  say = (channel: Notice) => sendFromPage(channel, [], undefined, this.webContents as unknown as WebContents)
}

const windows = {
  panelWindow: null as BrowserWindow | null,
  mainWindow: null as BrowserWindow | null,
  panelWindowCloseHandlers: [] as (() => void)[],
}
let panel: FakeWindow
let main: FakeWindow
let reportRun: (event: WorkflowReport) => void
let reportOutput: (result: OutputResult) => void
const sounds = new SoundFeedback(windows, { getLocalSettings: () => defaultLocalAppSettings })

beforeAll(() => {
  sounds.initializeListeners({
    workflows: {
      observe: (listener) => {
        reportRun = listener
        return () => undefined
      },
      getRuntimeInfo: () => ({ activeRequestId: 'a' }),
    },
    outputs: {
      onOperationComplete: (listener) => {
        reportOutput = listener
        return () => undefined
      },
    },
  })
})

beforeEach(() => {
  panel = new FakeWindow()
  main = new FakeWindow()
  windows.panelWindow = panel as unknown as BrowserWindow
  windows.mainWindow = main as unknown as BrowserWindow
  sounds.updateSettings(defaultLocalAppSettings)
  panel.sent = []
  main.sent = []
})

const fail = () => publish('commandOutputResult', { success: false })
const heard = () => ({ panel: panel.cues(), main: main.cues() })

test('one window plays, stays the player while it can, and another takes over when it goes', () => {
  fail()
  main.say('sound-player-ready')
  expect(main.sent).toEqual([['sound-preferences', expect.objectContaining({ enabled: true })]])
  fail()
  expect(heard()).toEqual({ panel: [], main: ['action-failed'] })

  panel.say('sound-player-ready')
  fail()
  expect(heard()).toEqual({ panel: [], main: ['action-failed'] })

  main.say('sound-player-stopped')
  fail()
  expect(heard()).toEqual({ panel: ['action-failed'], main: [] })

  main.say('sound-player-ready')
  panel.webContents.emit('did-navigate')
  fail()
  expect(heard()).toEqual({ panel: [], main: ['action-failed'] })

  panel.say('sound-player-ready')
  main.destroyed = true
  fail()
  expect(heard()).toEqual({ panel: ['action-failed'], main: [] })
  panel.webContents.emit('destroyed')
  fail()
  expect(heard()).toEqual({ panel: [], main: [] })
})

test('only the panel tells of the voice, and only panel and main window play', () => {
  const other = new FakeWindow()
  other.say('sound-player-ready')
  expect(other.sent).toEqual([])
  main.say('sound-player-ready')
  for (const window of [other, main]) {
    window.say('sound-hold-ready')
    window.say('sound-text-captured')
  }
  expect(main.cues()).toEqual([])
  panel.say('sound-hold-ready')
  panel.say('sound-text-captured')
  expect(main.cues()).toEqual(['mode-dictation', 'text-captured'])
})

test('what is switched off makes no sound; with all of them off, the one that plays ends', () => {
  main.say('sound-player-ready')
  sounds.updateSettings({ ...defaultLocalAppSettings, soundFeedbackEvents: { errors: false } })
  fail()
  panel.say('sound-text-captured')
  expect(main.cues()).toEqual(['text-captured'])

  sounds.updateSettings({ ...defaultLocalAppSettings, soundFeedbackEnabled: false })
  panel.say('sound-text-captured')
  expect(main.sent.map(([channel]) => channel)).toEqual(['sound-preferences', 'sound-stop'])
})

test('follows runs and finished operations, but not what somebody broke off', () => {
  main.say('sound-player-ready')
  reportRun({ runId: 'a', channel: 'workflow-status', payload: { requestId: 'a', status: 'planning' } })
  reportRun({ runId: 'a', channel: 'workflow-steps', payload: [] })
  reportRun({ runId: 'a', channel: 'workflow-question', payload: { requestId: 'q', timestamp: 1 } })
  reportRun({ runId: 'a', channel: 'workflow-tool-approval', payload: { requestId: 'a', timestamp: 1 } })
  reportRun({ runId: 'a', channel: 'workflow-question', payload: { requestId: 'q', timestamp: 1 } })
  reportRun({ runId: 'a', channel: 'workflow-error', payload: { requestId: 'a', status: 'failed' } })
  expect(main.cues()).toEqual(['workflow-start', 'input-needed', 'input-needed', 'action-failed'])

  reportOutput({ success: false, error: 'Typing Aborted', messageType: 'type-text' })
  reportOutput({ success: false, error: 'No such window', messageType: 'focus-window' })
  expect(main.cues()).toEqual([])
  reportOutput({ success: false, error: 'No permission', messageType: 'press-keys' })
  expect(main.cues()).toEqual(['action-failed'])
})

test('a window that takes no message is logged and breaks nothing', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  main.say('sound-player-ready')
  main.webContents.send = () => {
    throw new Error('Object has been destroyed')
  }
  fail()
  expect(error).toHaveBeenCalledWith(
    '[SoundFeedback]:',
    'Could not deliver sound',
    expect.objectContaining({ message: 'Object has been destroyed' }),
  )
})
